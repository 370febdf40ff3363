// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ScriptedMicrophone } from "#/platform/audioCapture/ScriptedMicrophone";
import { createAudioOwnership } from "#/platform/audioSession/audioSession";
import type { Answer } from "#/services/askBackend";
import { ScriptedHubConnection } from "#/testing/ScriptedHubConnection";
import { AudioRecorderController } from "./AudioRecorderController";
import { LiveTranscription } from "./LiveTranscription";
import { LiveTranscriptionHubConnectionController } from "./liveTranscriptionHub";
import { SpeechInput, type SpeechInputParent, type SpeechInputPhase } from "./SpeechInput";

let microphone: ScriptedMicrophone;
let hub: ScriptedHubConnection;
let isHubThere: boolean;
let isOnline: boolean;
let answers: Answer<string>[];
let choices: boolean[];
let parent: SpeechInputParent;
let phase: SpeechInputPhase;
/** What the user and the screen notice, in order. */
let events: string[];
let input: SpeechInput;

beforeEach(() => {
  vi.useFakeTimers();
  microphone = new ScriptedMicrophone();
  isHubThere = isOnline = true;
  answers = [];
  choices = [];
  events = [];
  phase = "idle";
  const note = (event: string) => () => void events.push(event);
  const hubClient = new LiveTranscriptionHubConnectionController(async () => {
    hub = new ScriptedHubConnection();
    if (!isHubThere) hub.onStart = () => Promise.reject(new Error("503"));
    return hub;
  });
  const createSession = createAudioOwnership();
  parent = {
    dialectCultureCode: "en-US",
    organizationId: 1,
    canRecord: true,
    longestMs: 90_000,
    onRequestPermissions: async () => true,
    onTextTranscribed: (text, kind) => events.push(`${kind} "${text}"`),
    setIsRecording: (is) => events.push(is ? "recording" : "not recording"),
    setIsTranscribing: (is) => events.push(is ? "transcribing" : "not transcribing"),
    onPhase: (next) => {
      phase = next;
    },
    onLevel: () => {},
  };
  input = new SpeechInput({
    createRecorder: () => new AudioRecorderController(microphone, createSession),
    createTranscription: (options) => new LiveTranscription(hubClient, options),
    transcribeRecording: async (audio) => {
      events.push(`asks with ${atob(audio).length - 44} bytes`);
      return answers.shift() ?? { ok: false, why: "unreachable" };
    },
    isOnline: async () => isOnline,
    playStartCue: note("start cue"),
    playStopCue: (kind) => events.push(`${kind} cue`),
    tellSilence: note("tells silence"),
    tellRefusal: note("tells refusal"),
    tellFailure: note("tells failure"),
    offerAnotherTry: async () => {
      events.push("offers another try");
      return choices.shift() ?? false;
    },
  });
  input.setParent(parent);
});
afterEach(() => {
  input.dispose();
  vi.useRealTimers();
});

/** Lets time pass with sound of one loudness; 0 is silence. */
async function hear(milliseconds: number, loudness: number): Promise<void> {
  for (let passed = 0; passed < milliseconds; passed += 100) {
    microphone.hear(100, loudness);
    await vi.advanceTimersByTimeAsync(100);
  }
}
const speak = (milliseconds: number) => hear(milliseconds, 0.1);
const beSilent = (milliseconds: number) => hear(milliseconds, 0);
/** Lets the clock run until it is so. */
async function until(isSo: () => boolean): Promise<void> {
  for (let turns = 0; turns < 100 && !isSo(); turns += 1) await vi.advanceTimersByTimeAsync(50);
  expect(isSo()).toBe(true);
}
async function settle(work: Promise<void>): Promise<void> {
  let isDone = false;
  void work.finally(() => (isDone = true));
  await until(() => isDone);
}
const reach = (wanted: SpeechInputPhase) => until(() => phase === wanted);
async function start() {
  void input.start();
  await reach("recording");
  expect(events.splice(0)).toEqual(["start cue", "recording"]);
}

it("hands over the text as it grows, and ends when the speaker has finished", async () => {
  await start();
  await speak(1000);
  hub.say("RecognizingSpeech", "Where does");
  await speak(600);
  hub.say("RecognizedSpeech", "Where does it hurt?");
  await beSilent(3400);
  expect(phase).toBe("recording");
  await beSilent(1100);
  await reach("idle");
  expect(events).toEqual([
    'recognizing "Where does"',
    'recognized "Where does it hurt?"',
    "not recording",
    "transcribing",
    'completed ""',
    "stop-good cue",
    "not transcribing",
  ]);
});

it("loses no last word when it is stopped in the middle of one", async () => {
  await start();
  await speak(1000);
  hub.say("RecognizingSpeech", "It hurts");
  const stopped = input.stop();
  void input.stop();
  await vi.waitFor(() => expect(hub.uploads[0]?.at(-1)).toBe("end"));
  hub.say("RecognizedSpeech", "It hurts here");
  await stopped;
  expect(events).toEqual([
    'recognizing "It hurts"',
    "not recording",
    "transcribing",
    'recognized "It hurts here"',
    'completed ""',
    "stop-good cue",
    "not transcribing",
  ]);
});

describe("when nobody speaks", () => {
  it.each([
    ["explains it after a while", 0],
    ["doesn't take its own cue for speech", 0.1],
  ])("%s", async (_case, loudness) => {
    await start();
    await hear(200, loudness);
    await beSilent(4800);
    await reach("idle");
    expect(events).toEqual(["not recording", "transcribing", "tells silence", "not transcribing"]);
  });

  it("says by its sound that nothing was heard when it is stopped", async () => {
    await start();
    await beSilent(1000);
    await input.stop();
    expect(events).toContain("stop-bad cue");
    expect(events.join()).not.toMatch(/completed|tells/);
  });
});

describe("when the hub fails", () => {
  const refusal = { ok: false, why: "refused", status: 400 } as const;
  const nothingHeard = { ...refusal, words: "Speech service error: InitialSilenceTimeout" };

  it.each<[string, Answer<string>[], boolean[], string[]]>([
    ["has the recording written down", [{ ok: true, value: "Hello" }], [], ['completed "Hello"']],
    [
      "keeps what was said until the network is back",
      [
        { ok: false, why: "unreachable" },
        { ok: true, value: "Hello" },
      ],
      [true],
      ["offers another try", "asks with 64000 bytes", 'completed "Hello"'],
    ],
    ["lets it be when told so", [refusal], [false], ["offers another try"]],
    ["leaves a stopped recording without words at its sound", [nothingHeard], [], []],
  ])("%s", async (_case, given, chosen, expected) => {
    isHubThere = false;
    answers = given;
    choices = chosen;
    await start();
    await speak(2000);
    await settle(input.stop());
    expect(events).toEqual([
      "not recording",
      "transcribing",
      "stop-bad cue",
      "asks with 64000 bytes",
      ...expected,
      "not transcribing",
    ]);
  });

  it("explains a recording without words when the speaker fell silent", async () => {
    isHubThere = false;
    answers = [nothingHeard];
    await start();
    await speak(1000);
    await beSilent(4500);
    await reach("idle");
    expect(events.slice(-2)).toEqual(["tells silence", "not transcribing"]);
  });

  const wholeText: Answer<string> = { ok: true, value: "I am not allergic" };

  it.each<[string, boolean, number, Answer<string>[], string[]]>([
    [
      "has all written down anew when the line was lost for good in the middle",
      true,
      1000,
      [wholeText],
      ["asks with 64000 bytes", 'completed "I am not allergic"', "stop-good cue"],
    ],
    [
      "has all written down anew when the line died without a sign before the last words",
      false,
      400,
      [wholeText],
      ["asks with 44800 bytes", 'completed "I am not allergic"', "stop-good cue"],
    ],
    [
      "passes nothing off as complete when the rest can't be had",
      true,
      1000,
      [],
      ["offers another try", 'incomplete ""', "stop-bad cue"],
    ],
  ])("%s", async (_case, isLineClosed, restMs, given, expected) => {
    answers = given;
    await start();
    await speak(1000);
    hub.say("RecognizingSpeech", "I am not");
    if (isLineClosed) {
      isHubThere = false;
      hub.close();
    }
    await speak(restMs);
    await settle(input.stop());
    expect(events.slice(-4)).toEqual([...expected, "not transcribing"]);
  });

  it("tells at once that there is no network, unless somebody speaks already", async () => {
    isHubThere = isOnline = false;
    await settle(input.start());
    await beSilent(500);
    expect(phase).toBe("idle");
    expect(events.splice(0).slice(2)).toEqual(["not recording", "stop-bad cue", "tells failure"]);
    isOnline = true;
    await start();
    await speak(400);
    isOnline = false;
    await speak(5000);
    expect([phase, ...events]).toEqual(["recording"]);
  });
});

describe("leaving", () => {
  it("forgets the recording, and the next one begins anew", async () => {
    await start();
    await speak(1000);
    expect(input.abandon()).toBe(true);
    hub.say("RecognizedSpeech", "Too late");
    await vi.advanceTimersByTimeAsync(100_000);
    expect([phase, microphone.open, ...events]).toEqual(["idle", 0, "not recording"]);
    events = [];
    await start();
  });

  it("leaves the words that were written down to be read, not to be used", async () => {
    await start();
    await speak(1000);
    hub.say("RecognizingSpeech", "I am not");
    input.abandon();
    expect(events.slice(1)).toEqual(["not recording", 'incomplete ""']);
  });

  it("begins no recording on a screen that was left while the user was asked", async () => {
    let allow = (_is: boolean) => {};
    parent.onRequestPermissions = () => new Promise((resolve) => (allow = resolve));
    void input.start();
    // The question itself puts the app aside on some phones.
    input.abandon();
    expect(phase).toBe("starting");
    input.leaveScreen();
    allow(true);
    await vi.advanceTimersByTimeAsync(1000);
    expect([phase, microphone.open, ...events]).toEqual(["idle", 0]);
  });

  it("hands nothing over to a screen that has gone", async () => {
    await start();
    await speak(1000);
    hub.say("RecognizingSpeech", "It hurts");
    const stopped = input.stop();
    input.dispose();
    await settle(stopped);
    expect(events.slice(1)).toEqual(["not recording", "transcribing", "not transcribing"]);
  });
});

it("ends at the limit, with all that was said", async () => {
  parent.longestMs = 5000;
  await start();
  await speak(4900);
  hub.say("RecognizingSpeech", "And then");
  await speak(200);
  expect(phase).toBe("stopping");
  hub.say("RecognizedSpeech", "And then he fell");
  await reach("idle");
  expect(events).toContain('completed ""');
});

it.each<[string, Partial<SpeechInputParent>, () => void, string[]]>([
  ["a refused question", { onRequestPermissions: async () => false }, () => {}, []],
  [
    "a microphone that can't be had",
    {},
    () => (microphone.onStart = () => Promise.reject(new Error())),
    ["not recording", "tells refusal"],
  ],
  ["no language", { dialectCultureCode: undefined }, () => {}, []],
])("is ready again after %s", async (_case, change, prepare, expected) => {
  Object.assign(parent, change);
  prepare();
  await input.start();
  expect([phase, microphone.open, ...events]).toEqual(["idle", 0, ...expected]);
});
