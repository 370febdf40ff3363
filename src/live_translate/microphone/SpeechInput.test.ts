// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ScriptedMicrophone } from "#/platform/audioCapture/ScriptedMicrophone";
import { createAudioOwnership } from "#/platform/audioSession/audioSession";
import type { Answer } from "#/services/askBackend";
import { ScriptedHubConnection } from "#/testing/ScriptedHubConnection";
import { AudioRecorderController } from "./AudioRecorderController";
import { LiveTranscription } from "./LiveTranscription";
import { LiveTranscriptionHubConnectionController } from "./liveTranscriptionHub";
import {
  SpeechInput,
  type SpeechInputMeans,
  type SpeechInputParent,
  type SpeechInputState,
} from "./SpeechInput";

let microphone: ScriptedMicrophone;
let hub: ScriptedHubConnection;
let isHubThere: boolean;
let isOnline: boolean;
let answers: Answer<string>[];
let choices: boolean[];
let means: SpeechInputMeans;
let parent: SpeechInputParent;
/** What the user and the screen notice, in order. */
let events: string[];
let input: SpeechInput;
let cueEndsAt: number;

beforeEach(() => {
  vi.useFakeTimers();
  microphone = new ScriptedMicrophone();
  isHubThere = isOnline = true;
  answers = [];
  choices = [];
  events = [];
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
    longestText: 500,
    onRequestPermissions: async () => true,
    onTextTranscribed: (text, kind) => events.push(`${kind} "${text}"`),
  };
  means = {
    createRecorder: () => new AudioRecorderController(microphone, createSession),
    createTranscription: (options) => new LiveTranscription(hubClient, options),
    transcribeRecording: async (audio) => {
      events.push(`asks with ${atob(audio).length - 44} bytes`);
      return answers.shift() ?? { ok: false, why: "unreachable" };
    },
    isOnline: async () => isOnline,
    playStartCue: () => {
      events.push("start cue");
      cueEndsAt = Date.now() + 300;
    },
    isCueHeard: () => Date.now() < cueEndsAt,
    playStopCue: (kind) => events.push(`${kind} cue`),
    tellSilence: note("tells silence"),
    tellRefusal: note("tells refusal"),
    tellFailure: note("tells failure"),
    offerAnotherTry: async () => {
      events.push("offers another try");
      return choices.shift() ?? false;
    },
  };
  input = new SpeechInput(means);
  input.setParent(parent);
  let before = input.state.get();
  input.state.subscribe(() => {
    const { phase, text } = input.state.get();
    if (phase !== before.phase) events.push(phase);
    if (text && text !== before.text) events.push(`writes "${text}"`);
    before = input.state.get();
  });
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
const getPhase = () => input.state.get().phase;
const reach = (wanted: SpeechInputState["phase"]) => until(() => getPhase() === wanted);
async function start() {
  void input.start();
  await reach("recording");
  expect(events.splice(0)).toEqual(["starting", "start cue", "recording"]);
}

it("hands over the text as it grows, and ends when the speaker has finished", async () => {
  await start();
  await speak(1000);
  hub.say("RecognizingSpeech", "Where does");
  await speak(600);
  await beSilent(400);
  hub.say("RecognizedSpeech", "Where does it hurt?");
  await beSilent(3400);
  expect(getPhase()).toBe("recording");
  await beSilent(1100);
  await reach("idle");
  expect(events).toEqual([
    'writes "Where does"',
    'writes "Where does it hurt?"',
    "stopping",
    'completed "Where does it hurt?"',
    "stop-good cue",
    "idle",
  ]);
});

it("loses no last word when it is stopped in the middle of one", async () => {
  await start();
  await beSilent(500);
  await speak(1000);
  hub.say("RecognizingSpeech", "It hurts");
  const stopped = input.stop();
  void input.stop();
  await vi.waitFor(() => expect(hub.uploads[0]?.at(-1)).toBe("end"));
  hub.say("RecognizedSpeech", "It hurts here");
  await settle(stopped);
  expect(events).toEqual([
    'writes "It hurts"',
    "stopping",
    'writes "It hurts here"',
    'completed "It hurts here"',
    "stop-good cue",
    "idle",
  ]);
});

it("goes on with the last text of whoever stops it with the last word", async () => {
  await start();
  await beSilent(500);
  await speak(800);
  hub.say("RecognizingSpeech", "Take the");
  await speak(300);
  const stopped = input.stop();
  await vi.advanceTimersByTimeAsync(350);
  hub.say("RecognizedSpeech", "Take the red one.");
  await vi.advanceTimersByTimeAsync(500);
  expect(events).toContain('completed "Take the red one."');
  await settle(stopped);
});

describe("whatever a hub's habits are, nothing that was said is missing from a finished text:", () => {
  interface Habits {
    /** Between partial texts; none without it. */
    partialMs?: number;
    /** How late each text comes. */
    lateMs?: number;
    /** How long after the last word of all the first finished sentence comes at the earliest. */
    finishesAfterMs?: number;
    /** The last sentence is never finished. */
    isForgetful?: boolean;
  }
  const habits: [string, Habits][] = [
    ["a prompt one", { partialMs: 200 }],
    ["a slow one", { partialMs: 300, lateMs: 1000 }],
    ["one with few partial texts", { partialMs: 1500 }],
    ["one without partial texts", {}],
    ["one that is late without partial texts", { lateMs: 2500 }],
    ["one that finishes all in the end", { partialMs: 200, finishesAfterMs: 300 }],
    ["one that never finishes the last sentence", { partialMs: 200, isForgetful: true }],
    ["one that never tells the last sentence", { isForgetful: true }],
  ];
  /** Sentences, and pauses in milliseconds. */
  const speeches: [string, (string | number)[]][] = [
    ["one sentence", ["Take the red one before meals."]],
    ["two in one breath", ["Do not take this.", "Before meals take the red one."]],
    ["a quick No behind it", ["Is it the red one?", 400, "No."]],
    ["two with a pause", ["Take two pills.", 1200, "But never with alcohol."]],
  ];
  const WORD_MS = 250;

  /** Says it all, and has the hub write it down by its habits. Gives the whole text. */
  async function speakOut(speech: (string | number)[], habit: Habits): Promise<string> {
    const { partialMs, lateMs = 0, finishesAfterMs, isForgetful } = habit;
    const words: { word: string; at: number }[] = [];
    const ends: { text: string; at: number }[] = [];
    let at = 300;
    for (const part of speech)
      if (typeof part === "number") at += part;
      else {
        for (const word of part.split(" ")) words.push({ word, at: (at += WORD_MS) });
        ends.push({ text: part, at });
      }
    const begin = Date.now();
    const after = (ms: number, say: () => void) => setTimeout(say, begin + ms - Date.now());
    let finished = 0;
    for (const [index, { text, at: end }] of ends.entries()) {
      if (isForgetful && index === ends.length - 1) break;
      const wait = finishesAfterMs === undefined ? end + 500 : at + finishesAfterMs + 700 * index;
      after(wait + lateMs, () => {
        hub.say("RecognizedSpeech", "");
        hub.say("RecognizedSpeech", text);
        finished += text.split(" ").length;
      });
    }
    for (let time = partialMs ?? Infinity; time < at + (partialMs ?? 0); time += partialMs!)
      after(time + 200 + lateMs, () => {
        const said = words.filter((word) => word.at <= time).slice(finished);
        if (said.length > 0)
          hub.say("RecognizingSpeech", said.map(({ word }) => word.toLowerCase()).join(" "));
      });
    await beSilent(300);
    for (const part of speech)
      await (typeof part === "number"
        ? beSilent(part)
        : hear(part.split(" ").length * WORD_MS, 0.1));
    await beSilent(200);
    return ends.map(({ text }) => text).join(" ");
  }

  const all = speeches.flatMap(([said, speech]) =>
    habits.map(([hubName, habit]) => [said, hubName, speech, habit] as const),
  );
  it.each(all)("%s, %s", async (_said, _hub, speech, habit) => {
    for (const canAsk of [true, false]) {
      await start();
      const said = speakOut(speech, habit);
      if (canAsk) means.transcribeRecording = async () => ({ ok: true, value: await said });
      else means.transcribeRecording = async () => ({ ok: false, why: "unreachable" });
      const whole = await said;
      const stoppedAt = Date.now();
      await settle(input.stop());
      const told = events.splice(0).filter((event) => /^(completed|unsure|offers) /.test(event));
      expect(told.at(-1)).toMatch(canAsk ? "completed" : /./);
      if (told.at(-1)?.startsWith("completed")) expect(told).toEqual([`completed "${whole}"`]);
      if (canAsk) expect(Date.now() - stoppedAt).toBeLessThan(2100);
      await vi.advanceTimersByTimeAsync(10_000);
    }
  });
});

it("waits for a quick last word of its own that the hub tells only with its end", async () => {
  means.transcribeRecording = () => new Promise(() => {});
  await start();
  await beSilent(500);
  await speak(600);
  hub.say("RecognizingSpeech", "Is it the");
  await speak(400);
  await beSilent(400);
  await speak(200);
  const stopped = input.stop();
  await vi.advanceTimersByTimeAsync(200);
  hub.say("RecognizedSpeech", "Is it the red one?");
  await vi.advanceTimersByTimeAsync(1000);
  hub.say("RecognizedSpeech", "No.");
  await settle(stopped);
  expect(events).toContain('completed "Is it the red one? No."');
});

it("waits for the last word of a hub that writes whole sentences late, when nobody else has heard it", async () => {
  answers = [{ ok: true, value: "" }];
  await start();
  await beSilent(500);
  await speak(600);
  await beSilent(600);
  await speak(200);
  await beSilent(300);
  hub.say("RecognizedSpeech", "Is it the red one?");
  const stopped = input.stop();
  await vi.advanceTimersByTimeAsync(1300);
  hub.say("RecognizedSpeech", "No.");
  await settle(stopped);
  expect(events).toContain('completed "Is it the red one? No."');
});

describe("when words may be missing", () => {
  const one = "One two three.";
  const all = "One two three. Six seven eight nine.";
  /** The hub's texts come two seconds late: the second sentence has none yet. */
  const speakTwice = async () => {
    await beSilent(500);
    await speak(600);
    await beSilent(800);
    await speak(800);
    hub.say("RecognizedSpeech", one);
  };
  /** The hub has written all there was; the ward goes on. */
  const speakInNoise = async () => {
    await speak(1000);
    hub.say("RecognizedSpeech", one);
    await speak(2000);
  };
  const cases: [string, () => Promise<void>, Answer<string>[], string[]][] = [
    [
      "has the recording written down once",
      speakTwice,
      [{ ok: true, value: all }],
      [`completed "${all}"`, "stop-good cue"],
    ],
    [
      "keeps the hub's text where that is fuller",
      speakTwice,
      [{ ok: true, value: "One." }],
      [`completed "${one}"`, "stop-good cue"],
    ],
    [
      "sends on a finished sentence that noise alone followed",
      speakInNoise,
      [{ ok: true, value: "" }],
      [`completed "${one}"`, "stop-good cue"],
    ],
    [
      "says so where nobody can tell",
      speakTwice,
      [],
      ["offers another try", `unsure "${one}"`, "stop-bad cue"],
    ],
  ];
  it.each(cases)("%s", async (_case, speakOut, given, expected) => {
    answers = given;
    await start();
    await speakOut();
    await settle(input.stop());
    expect(events.filter((event) => event.startsWith("asks"))).toHaveLength(1);
    expect(events.slice(events.findIndex((event) => event.startsWith("asks")) + 1)).toEqual([
      ...expected,
      "idle",
    ]);
  });

  it("takes no text that the hub had only begun for a finished one", async () => {
    answers = [{ ok: true, value: "One" }];
    await start();
    await speak(1000);
    hub.say("RecognizingSpeech", "One two thr");
    await settle(input.stop());
    expect(events).toContain('unsure "One two thr"');
  });
});

describe("what the app itself breaks off is handed over to be read, not to be used:", () => {
  const sentence = "I am not allergic to penicillin";
  it.each<[string, Partial<SpeechInputParent>, () => Promise<void>, string]>([
    [
      "a microphone that was taken away",
      {},
      async () => microphone.interrupt(),
      `interrupted "${sentence}"`,
    ],
    [
      "more than there is time for",
      { longestMs: 2000 },
      () => speak(1500),
      `tooLong "${sentence}"`,
    ],
    [
      "more than there is room for, up to a whole word",
      { longestText: 20 },
      async () => {},
      'tooLong "I am not allergic to"',
    ],
    ["an app that was left", {}, async () => void input.abandon(), `left "${sentence}"`],
  ])("%s", async (_case, limits, breakOff, expected) => {
    Object.assign(parent, limits);
    await start();
    await beSilent(500);
    await speak(1000);
    hub.say("RecognizedSpeech", sentence);
    await breakOff();
    await reach("idle");
    expect(events.filter((event) => event.includes('"')).at(-1)).toBe(expected);
    expect(events.join()).not.toMatch("completed");
  });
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
    expect(events).toEqual(["stopping", "tells silence", "idle"]);
  });

  it("says by its sound that nothing was heard when it is stopped", async () => {
    await start();
    await beSilent(1000);
    await input.stop();
    expect(events).toEqual(["stopping", "stop-bad cue", "idle"]);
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
      "stopping",
      "stop-bad cue",
      "asks with 64000 bytes",
      ...expected,
      "idle",
    ]);
  });

  it("explains a recording without words when the speaker fell silent", async () => {
    isHubThere = false;
    answers = [nothingHeard];
    await start();
    await speak(1000);
    await beSilent(4500);
    await reach("idle");
    expect(events.slice(-2)).toEqual(["tells silence", "idle"]);
  });

  it.each<[string, boolean, number]>([
    ["when the line was lost for good in the middle", true, 1000],
    ["when the line died without a sign before the last words", false, 400],
  ])("has all written down anew %s", async (_case, isLineClosed, restMs) => {
    answers = [{ ok: true, value: "I am not allergic" }];
    await start();
    await speak(1000);
    hub.say("RecognizingSpeech", "I am not");
    if (isLineClosed) {
      isHubThere = false;
      hub.close();
    }
    await speak(restMs);
    await settle(input.stop());
    expect(events.slice(-3)).toEqual(['completed "I am not allergic"', "stop-good cue", "idle"]);
  });

  it("has nobody believe that all was heard once the line is gone", async () => {
    answers = [{ ok: true, value: "" }];
    await start();
    await speak(1000);
    hub.say("RecognizedSpeech", "Take two pills.");
    isHubThere = false;
    hub.close();
    await speak(1000);
    await settle(input.stop());
    expect(events).toContain('unsure "Take two pills."');
  });

  it("takes the first text of a line that came back late for no more than its first sentence", async () => {
    means.transcribeRecording = () => new Promise(() => {});
    await start();
    await beSilent(300);
    hub.lose();
    await speak(600);
    await beSilent(400);
    await speak(600);
    hub.comeBack();
    void input.stop();
    await until(() => hub.uploads[1]?.at(-1) === "end");
    hub.say("RecognizingSpeech", "Take two");
    hub.say("RecognizedSpeech", "Take two pills.");
    await vi.advanceTimersByTimeAsync(700);
    hub.say("RecognizedSpeech", "Never with alcohol.");
    await reach("idle");
    expect(events).toContain('completed "Take two pills. Never with alcohol."');
  });

  it("keeps nobody waiting who has words to read, however often the line comes back", async () => {
    means.transcribeRecording = () => new Promise(() => {});
    await start();
    await speak(1000);
    hub.say("RecognizingSpeech", "I am not");
    void input.stop();
    for (let second = 0; second < 10; second += 1) {
      hub.close();
      await vi.advanceTimersByTimeAsync(900);
      hub.say("RecognizingSpeech", "I");
      await vi.advanceTimersByTimeAsync(100);
    }
    expect(events.slice(-3)).toEqual(['unsure "I am not"', "stop-bad cue", "idle"]);
  });

  it("tells at once that there is no network, unless somebody speaks already", async () => {
    isHubThere = isOnline = false;
    await settle(input.start());
    await beSilent(500);
    expect(events.splice(0).slice(3)).toEqual(["idle", "stop-bad cue", "tells failure"]);
    isOnline = true;
    await start();
    await speak(400);
    isOnline = false;
    await speak(5000);
    expect([getPhase(), ...events]).toEqual(["recording"]);
  });
});

describe("leaving", () => {
  it("forgets the recording, and the next one begins anew", async () => {
    await start();
    await speak(1000);
    expect(input.abandon()).toBe(true);
    hub.say("RecognizedSpeech", "Too late");
    await vi.advanceTimersByTimeAsync(100_000);
    expect([microphone.open, ...events]).toEqual([0, "idle"]);
    events = [];
    await start();
  });

  it("begins no recording on a screen that was left while the user was asked", async () => {
    let allow = (_is: boolean) => {};
    parent.onRequestPermissions = () => new Promise((resolve) => (allow = resolve));
    void input.start();
    // The question itself puts the app aside on some phones.
    input.abandon();
    expect(getPhase()).toBe("starting");
    input.leaveScreen();
    allow(true);
    await vi.advanceTimersByTimeAsync(1000);
    expect([microphone.open, ...events]).toEqual([0, "starting", "idle"]);
  });

  it("hands nothing over to a screen that has gone", async () => {
    await start();
    await speak(1000);
    hub.say("RecognizingSpeech", "It hurts");
    const stopped = input.stop();
    input.dispose();
    await settle(stopped);
    expect(events.slice(1)).toEqual(["stopping", "idle"]);
  });
});

it.each<[string, Partial<SpeechInputParent>, () => void, string[]]>([
  ["a refused question", { onRequestPermissions: async () => false }, () => {}, ["idle"]],
  [
    "a microphone that can't be had",
    {},
    () => (microphone.onStart = () => Promise.reject(new Error())),
    ["idle", "tells refusal"],
  ],
])("is ready again after %s", async (_case, change, prepare, expected) => {
  Object.assign(parent, change);
  prepare();
  await input.start();
  expect([microphone.open, ...events]).toEqual([0, "starting", ...expected]);
});
