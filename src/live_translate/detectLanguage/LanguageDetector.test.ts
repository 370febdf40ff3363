import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { ScriptedMicrophone } from "#/platform/audioCapture/ScriptedMicrophone";
import { createAudioOwnership } from "#/platform/audioSession/audioSession";
import type { Answer } from "#/services/askBackend";
import { AudioRecorderController } from "../microphone/AudioRecorderController";
import type { DetectedLanguage } from "./detectionResult";
import { LanguageDetector } from "./LanguageDetector";

const spanish = { languageCode: "es-ES", confidence: 0.93 };
let microphone: ScriptedMicrophone;
let answers: Answer<DetectedLanguage[]>[];
let events: string[];
let detector: LanguageDetector;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "Date"] });
  microphone = new ScriptedMicrophone();
  answers = [{ ok: true, value: [spanish] }];
  events = [];
  const createSession = createAudioOwnership();
  detector = new LanguageDetector({
    requestPermission: async () => true,
    createRecorder: () => new AudioRecorderController(microphone, createSession),
    buildLanguageDetectionFormData: async () => new FormData(),
    detectLanguage: async () => {
      events.push("asks");
      return answers.shift() ?? { ok: false, why: "unreachable" };
    },
    playStartCue: () => events.push("start cue"),
    playStopCue: (kind) => events.push(`${kind} cue`),
    tellRefusal: () => events.push("tells refusal"),
    tellFailure: () => events.push("tells failure"),
    offerAnotherTry: async () => {
      events.push("offers another try");
      return true;
    },
  });
});
afterEach(() => void vi.useRealTimers());

const getPhase = () => detector.state.get().phase;
const getDetected = () => detector.state.get().detected?.map(({ languageCode }) => languageCode);

async function until(wanted: ReturnType<typeof getPhase>): Promise<void> {
  for (let turns = 0; turns < 50 && getPhase() !== wanted; turns += 1)
    await new Promise((resolve) => setImmediate(resolve));
  expect(getPhase()).toBe(wanted);
}
async function start() {
  void detector.start();
  void detector.start();
  await until("recording");
  expect(events.splice(0)).toEqual(["start cue"]);
}

it("asks by itself when the sample is complete", async () => {
  await start();
  vi.advanceTimersByTime(5999);
  expect(getPhase()).toBe("recording");
  vi.advanceTimersByTime(1);
  await until("idle");
  expect([...events, microphone.open]).toEqual(["stop-good cue", "asks", 0]);
  expect(getDetected()).toEqual(["es-ES"]);
});

it("discards a sample that is too short", async () => {
  await start();
  vi.advanceTimersByTime(1900);
  await detector.stop();
  vi.advanceTimersByTime(10_000);
  expect([getPhase(), ...events]).toEqual(["idle", "stop-bad cue"]);
});

it("keeps the sample for another try when the network was gone", async () => {
  answers.unshift({ ok: false, why: "unreachable" });
  await start();
  vi.advanceTimersByTime(3000);
  await detector.stop();
  expect(events).toEqual(["stop-good cue", "asks", "offers another try", "asks"]);
  expect(getDetected()).toEqual(["es-ES"]);
});

it("says nothing to a screen that was left", async () => {
  await start();
  vi.advanceTimersByTime(3000);
  const stopped = detector.stop();
  detector.abandon();
  await stopped;
  expect(getDetected()).toBeUndefined();
});

it("stops listening when the app is put aside, but still asks about a whole sample", async () => {
  await start();
  vi.advanceTimersByTime(3000);
  detector.putAside();
  vi.advanceTimersByTime(10_000);
  await new Promise((resolve) => setImmediate(resolve));
  expect([getPhase(), microphone.open, ...events]).toEqual(["idle", 0]);

  await start();
  vi.advanceTimersByTime(3000);
  const stopped = detector.stop();
  detector.putAside();
  await stopped;
  expect(getDetected()).toEqual(["es-ES"]);
});

it("hears nobody when the app is put aside while the microphone opens", async () => {
  const starting = detector.start();
  await Promise.resolve();
  await Promise.resolve();
  detector.putAside();
  await starting;
  await new Promise((resolve) => setImmediate(resolve));
  expect([getPhase(), microphone.open, ...events]).toEqual(["idle", 0]);
});

it("explains a microphone that can't be had, and is ready again", async () => {
  microphone.onStart = () => Promise.reject(new Error());
  await detector.start();
  expect([getPhase(), ...events]).toEqual(["idle", "tells refusal"]);
});
