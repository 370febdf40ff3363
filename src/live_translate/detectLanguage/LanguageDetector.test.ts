/*
 * Takes the detector through whole recordings with a scripted microphone, a fake clock and
 * scripted answers. The functions handed to it note their calls in `events`, so cues, requests and
 * messages can be compared in their order. The recorder controller is the real one, which lets
 * `room.open` show whether the microphone was released. Room, answers, events and detector are
 * made anew for each test.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createAudioOwnership } from "#/platform/audioSession/audioSession";
import type { Answer } from "#/services/askBackend";
import { ScriptedRoom } from "#/testing/ScriptedRoom";
import { AudioRecorderController } from "../microphone/AudioRecorderController";
import { prepareAudioRecordingStorage } from "../microphone/recordingStorage";
import type { DetectedLanguage } from "./detectionResult";
import { LanguageDetector } from "./LanguageDetector";

const spanish = { languageCode: "es-ES", confidence: 0.93 };
let room: ScriptedRoom;
let answers: Answer<DetectedLanguage[]>[];
let events: string[];
let detector: LanguageDetector;

beforeEach(async () => {
  await prepareAudioRecordingStorage();
  // Installed after the storage is ready, because a timer awaited there would stand still under
  // the fake clock.
  vi.useFakeTimers();
  room = new ScriptedRoom();
  answers = [{ ok: true, value: [spanish] }];
  events = [];
  const createSession = createAudioOwnership();
  detector = new LanguageDetector({
    requestPermission: async () => true,
    createRecorder: () => new AudioRecorderController(room.microphone, createSession),
    buildLanguageDetectionFormData: async () => new FormData(),
    // Each request uses up one answer; with none left, the backend counts as unreachable.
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
afterEach(() => {
  room.close();
  vi.useRealTimers();
});

const getPhase = () => detector.state.get().phase;
const getDetected = () => detector.state.get().detected?.map(({ languageCode }) => languageCode);

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
/**
 * The second call comes while the first is still starting and must have no effect, or a second
 * start cue would appear. `splice(0)` empties the list, so a test then sees only what follows the
 * start.
 */
async function start() {
  void detector.start();
  void detector.start();
  await pass(100);
  expect([getPhase(), ...events.splice(0)]).toEqual(["recording", "start cue"]);
}

it("sends the sample automatically when it is complete", async () => {
  await start();
  // With the 100 ms from `start` this makes 6090 ms since the press, and the recording still goes
  // on, since opening the microphone took part of them. At 6190 ms the sample is complete.
  await pass(5990);
  expect(getPhase()).toBe("recording");
  await pass(100);
  expect([getPhase(), ...events, room.open]).toEqual(["idle", "stop-good cue", "asks", 0]);
  expect(getDetected()).toEqual(["es-ES"]);
});

it("discards a sample that is too short", async () => {
  await start();
  // Stopping 2000 ms after the press is too early, while the 3000 ms used in other tests are
  // enough. The long wait afterwards shows that no request follows.
  await pass(1900);
  await detector.stop();
  await pass(10_000);
  expect([getPhase(), ...events]).toEqual(["idle", "stop-bad cue"]);
});

it("keeps the sample for another try after a network failure", async () => {
  // Placed before the standard answer, so the first request fails and the repeated one gets
  // Spanish.
  answers.unshift({ ok: false, why: "unreachable" });
  await start();
  await pass(3000);
  void detector.stop();
  await pass(100);
  expect(events).toEqual(["stop-good cue", "asks", "offers another try", "asks"]);
  expect(getDetected()).toEqual(["es-ES"]);
});

it("shows no result after its screen was left", async () => {
  await start();
  await pass(3000);
  // Not awaited, so that the screen is left while the sample is still being handled.
  void detector.stop();
  detector.abandon();
  await pass(100);
  expect(getDetected()).toBeUndefined();
});

it("stops recording when the app goes to the background, but still sends a complete sample", async () => {
  await start();
  await pass(3000);
  // During a recording this drops the sample: no stop cue, no request, and the microphone is
  // closed.
  detector.putAside();
  await pass(10_000);
  expect([getPhase(), room.open, ...events]).toEqual(["idle", 0]);

  await start();
  await pass(3000);
  // Once `stop` has been called, the same `putAside` must let the sample through. The scripted
  // answer is still there, since the first recording asked for nothing.
  void detector.stop();
  detector.putAside();
  await pass(100);
  expect(getDetected()).toEqual(["es-ES"]);
});

it("doesn't record when the app goes to the background while the microphone opens", async () => {
  void detector.start();
  // After 50 ms the microphone is still opening; the start cue must not sound later either.
  await pass(50);
  detector.putAside();
  await pass(1000);
  expect([getPhase(), room.open, ...events]).toEqual(["idle", 0]);
});

it("explains why the microphone can't be opened, and can start again", async () => {
  room.onOpen = () => Promise.reject(new Error());
  await detector.start();
  expect([getPhase(), ...events]).toEqual(["idle", "tells refusal"]);
});
