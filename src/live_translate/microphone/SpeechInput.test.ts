// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { createAudioOwnership } from "#/platform/audioSession/audioSession";
import { base64ToUint8Array } from "#/platform/pcm/base64";
import { millisecondsOf } from "#/platform/pcm/samples";
import { wait } from "#/platform/scheduling/wait";
import type { Answer } from "#/services/askBackend";
import { ScriptedHubConnection } from "#/testing/ScriptedHubConnection";
import { type RecognizedText, ScriptedRecognizer } from "#/testing/ScriptedRecognizer";
import { ScriptedRoom } from "#/testing/ScriptedRoom";
import { AudioRecorderController } from "./AudioRecorderController";
import { LiveTranscription } from "./LiveTranscription";
import { LiveTranscriptionHubConnectionController } from "./liveTranscriptionHub";
import {
  SpeechInput,
  type SpeechInputMeans,
  type SpeechInputParent,
  type SpeechInputState,
} from "./SpeechInput";

interface Hub {
  /** How late its texts are, for a sentence under way and for a finished one. */
  partialMs: number;
  finalMs: number;
  /** Tells a sentence under way only after each so many words. */
  partialWords?: number;
  /** Ends a sentence after so many words, pause or not. */
  mostWords?: number;
  /** Finishes two sentences without a pause one after the other, so far apart. */
  betweenMs?: number;
  /** Doesn't tell its last sentence. */
  isForgetful?: boolean;
}

let room: ScriptedRoom;
let hub: Hub;
let connection: ScriptedHubConnection;
let isHubThere: boolean;
let isOnline: boolean;
/** The backend's, in place of what it hears in the recording. */
let answers: Answer<string>[];
let choices: boolean[];
let parent: SpeechInputParent;
/** What the user and the screen notice, in order. */
let events: string[];
let input: SpeechInput;

/** Writes down what reaches it, as late as the hub is. */
function connect(): ScriptedHubConnection {
  const opened = new ScriptedHubConnection();
  if (!isHubThere) opened.onStart = () => Promise.reject(new Error("503"));
  let isEnding = false;
  let last = Promise.resolve();
  const tell = ({ text, isFinal }: RecognizedText) => {
    if (
      (isEnding && hub.isForgetful) ||
      (!isFinal && text.split(" ").length % (hub.partialWords ?? 1) !== 0)
    )
      return;
    const event = isFinal ? "RecognizedSpeech" : "RecognizingSpeech";
    const { betweenMs } = hub;
    const sentences = isFinal && betweenMs ? text.split(/(?<=\.) /) : [text];
    for (const [at, sentence] of sentences.entries()) {
      const due = wait(isFinal ? hub.finalMs + at * (betweenMs ?? 0) : hub.partialMs);
      last = last
        .then(() => due)
        .then(() => {
          if (opened.state === "Connected") opened.say(event, sentence);
        });
    }
  };
  const recognizers: ScriptedRecognizer[] = [];
  opened.onItem = (item, upload) => {
    const habits = { pauseMs: 500, mostWords: hub.mostWords };
    const recognizer = (recognizers[upload] ??= new ScriptedRecognizer(room, habits, tell));
    isEnding = item === "end";
    if (isEnding) recognizer.finish();
    else recognizer.hear(base64ToUint8Array(item));
  };
  return opened;
}

async function transcribeRecording(wav: string): Promise<Answer<string>> {
  const pcm = base64ToUint8Array(wav).subarray(44);
  events.push(`asks with ${(millisecondsOf([pcm]) / 1000).toFixed(1)} s`);
  await wait(300);
  const texts: string[] = [];
  const recognizer = new ScriptedRecognizer(room, { pauseMs: 500 }, ({ text, isFinal }) => {
    if (isFinal) texts.push(text);
  });
  recognizer.hear(pcm);
  recognizer.finish();
  return answers.shift() ?? { ok: true, value: texts.join(" ") };
}

beforeEach(() => {
  vi.useFakeTimers();
  room = new ScriptedRoom();
  hub = { partialMs: 150, finalMs: 100 };
  isHubThere = isOnline = true;
  [answers, choices, events] = [[], [], []];
  const note = (event: string) => () => void events.push(event);
  const hubClient = new LiveTranscriptionHubConnectionController(async () => {
    connection = connect();
    return connection;
  });
  const createSession = createAudioOwnership();
  let cueEndsAt = 0;
  const means: SpeechInputMeans = {
    createRecorder: () => new AudioRecorderController(room.microphone, createSession),
    createTranscription: (options) =>
      new LiveTranscription(hubClient, { ...options, transcribeRecording }),
    isOnline: async () => isOnline,
    playStartCue: () => {
      events.push("start cue");
      room.makeNoise(300, 1000);
      cueEndsAt = Date.now() + 350;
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
  parent = {
    dialectCultureCode: "en-US",
    organizationId: 1,
    canRecord: true,
    longestMs: 90_000,
    longestText: 500,
    onRequestPermissions: async () => true,
    onTextTranscribed: (text, kind) => events.push(`${kind} "${text}"`),
  };
  input = new SpeechInput(means);
  input.setParent(parent);
  let { phase } = input.state.get();
  input.state.subscribe(() => {
    if (input.state.get().phase === phase) return;
    phase = input.state.get().phase;
    events.push(phase);
  });
});
afterEach(() => {
  input.dispose();
  room.close();
  vi.useRealTimers();
});

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const getPhase = () => input.state.get().phase;
/** Gives how long it took. */
async function reach(wanted: SpeechInputState["phase"]): Promise<number> {
  const from = Date.now();
  while (getPhase() !== wanted && Date.now() < from + 20_000) await pass(20);
  expect(getPhase()).toBe(wanted);
  return Date.now() - from;
}
async function start() {
  void input.start();
  await reach("recording");
  expect(events.splice(0)).toEqual(["starting", "start cue", "recording"]);
  await pass(1000);
}
/** Says the sentences, with so much quiet between them and behind the last one. */
async function say(sentences: string[], pauseMs = 550, endMs = 300) {
  for (const [at, sentence] of sentences.entries()) {
    await pass(at > 0 ? pauseMs : 0);
    const words = room.say(sentence);
    await pass(words.at(-1)!.to - Date.now());
  }
  await pass(endMs);
}
async function stop(): Promise<number> {
  void input.stop();
  void input.stop();
  return reach("idle");
}

it("shows the text as it grows, and hands it over when the speaker has finished", async () => {
  await start();
  room.say("Where does it hurt?");
  await pass(900);
  expect(input.state.get().text).toBe("Where does");
  await pass(3700);
  expect(getPhase()).toBe("recording");
  await pass(1000);
  await reach("idle");
  expect(events).toEqual(["stopping", 'completed "Where does it hurt?"', "stop-good cue", "idle"]);
});

it("has the text of a prompt hub within a second, and asks nobody else", async () => {
  await start();
  await say(["Take off your shirt.", "Not now."]);
  expect(await stop()).toBeLessThanOrEqual(1000);
  expect(events).toEqual([
    "stopping",
    'completed "Take off your shirt. Not now."',
    "stop-good cue",
    "idle",
  ]);
});

describe("a short last sentence is never lost without a word", () => {
  const hubs: [string, Hub][] = [
    ["finishes late", { partialMs: 150, finalMs: 800 }],
    ["finishes very late", { partialMs: 150, finalMs: 4000 }],
    ["is slow in all", { partialMs: 1000, finalMs: 1000 }],
    ["tells finished sentences only", { partialMs: 0, finalMs: 800, partialWords: 99 }],
    ["tells it only once it is finished", { partialMs: 150, finalMs: 700, partialWords: 3 }],
    ["ends sentences in mid-speech", { partialMs: 150, finalMs: 300, mostWords: 2 }],
    ["finishes it long after the first", { partialMs: 150, finalMs: 300, betweenMs: 1000 }],
    ["doesn't tell the last one", { partialMs: 150, finalMs: 300, isForgetful: true }],
  ];
  it.each(hubs)("by a hub that %s", async (_habit, given) => {
    for (const pauseMs of [0, 550, 1200]) {
      hub = given;
      await start();
      await say(["Take off your shirt.", "Not now."], pauseMs);
      expect(await stop()).toBeLessThan(2500);
      expect(events.splice(0)).toContain('completed "Take off your shirt. Not now."');

      await start();
      answers = [{ ok: false, why: "unreachable" }];
      await say(["Take off your shirt.", "Not now."], pauseMs);
      await stop();
      const told = events.splice(0).find((event) => /^(completed|unsure|offers) /.test(event));
      if (told?.startsWith("completed")) expect(told).toContain("shirt. Not now.");
      else expect(told).toBeDefined();
      answers = [];
    }
  });

  it.each([0, 300, 600])("by a line that stands still for 2 s, %s ms into it", async (ms) => {
    await start();
    await say(["Take off your shirt."], 0, 550);
    void wait(ms).then(() => {
      const hear = connection.onItem;
      const end = wait(2000);
      connection.onItem = (...item) => void end.then(() => hear?.(...item));
    });
    await say(["Not now please."]);
    await stop();
    expect(events).toContain('completed "Take off your shirt. Not now please."');
  });
});

describe("when the hub's text isn't whole", () => {
  const unreachable = { ok: false, why: "unreachable" } as const;
  const nothingHeard = {
    ok: false,
    why: "refused",
    status: 400,
    words: "Speech service error: InitialSilenceTimeout",
  } as const;
  beforeEach(() => {
    hub = { partialMs: 150, finalMs: 20_000 };
  });

  it.each<[string, Answer<string>, string[]]>([
    [
      "says so where the backend can't be asked",
      unreachable,
      ['unsure "Take two pills."', "stop-bad cue"],
    ],
    [
      "says so where the backend has heard less",
      { ok: true, value: "Take" },
      ['unsure "Take two pills."', "stop-bad cue"],
    ],
    [
      "takes what the backend has written down",
      { ok: true, value: "Take 2 pills now." },
      ['completed "Take 2 pills now."', "stop-good cue"],
    ],
  ])("%s", async (_case, answer, expected) => {
    answers = [answer];
    await start();
    await say(["Take two pills."]);
    await stop();
    expect(events.slice(2)).toEqual([...expected, "idle"]);
  });

  it("gives the hub its time where the backend has heard less", async () => {
    hub = { partialMs: 0, finalMs: 2500, partialWords: 99, mostWords: 3 };
    answers = [{ ok: true, value: "" }];
    await start();
    await say(["Take two pills.", "Not now."], 0, 1800);
    await stop();
    expect(events).toContain('completed "Take two pills. Not now."');
  });

  it("sends on a finished sentence that noise alone followed", async () => {
    hub = { partialMs: 150, finalMs: 100 };
    answers = [nothingHeard];
    await start();
    await say(["Take two pills."], 0, 1000);
    room.makeNoise(1500, 1000);
    await pass(1500);
    await stop();
    expect(events).toContain('completed "Take two pills."');
  });

  it.each<[string, Answer<string>[], boolean[], string[]]>([
    ["has all written down", [], [], ['completed "Take two pills."']],
    [
      "keeps what was said until the network is back",
      [unreachable],
      [true],
      ["offers another try", "asks with 2.2 s", 'completed "Take two pills."'],
    ],
    ["lets it be when told so", [unreachable], [false], ["offers another try"]],
    ["leaves a stopped recording without words at its sound", [nothingHeard], [], []],
  ])("%s without any text from it", async (_case, given, chosen, expected) => {
    isHubThere = false;
    [answers, choices] = [given, chosen];
    await start();
    await say(["Take two pills."]);
    await stop();
    expect(events).toEqual(["stopping", "stop-bad cue", "asks with 2.2 s", ...expected, "idle"]);
  });

  it("sends the backend no silent end, and explains a recording without words", async () => {
    isHubThere = false;
    answers = [nothingHeard];
    await start();
    await say(["Take two pills."], 0, 4500);
    await reach("idle");
    expect(events.slice(2)).toEqual(["asks with 3.0 s", "tells silence", "idle"]);
  });

  it("keeps nobody waiting who has words to read, however often the line comes back", async () => {
    answers = [unreachable];
    await start();
    await say(["Take two pills."]);
    void input.stop();
    for (let second = 0; second < 10; second += 1) {
      connection.close();
      await pass(1000);
    }
    expect(events.slice(-3)).toEqual(['unsure "Take two pills."', "stop-bad cue", "idle"]);
  });
});

it("tells at once that there is no network, unless somebody speaks already", async () => {
  isHubThere = isOnline = false;
  void input.start();
  await reach("recording");
  await pass(600);
  expect(events.splice(0).slice(3)).toEqual(["idle", "stop-bad cue", "tells failure"]);
  isOnline = true;
  await start();
  room.say("Take two pills before meals.");
  await pass(400);
  isOnline = false;
  await pass(3000);
  expect([getPhase(), ...events]).toEqual(["recording"]);
});

describe("what the app itself breaks off is handed over to be read, not to be used:", () => {
  const sentence = "I am not allergic to penicillin";
  it.each<[string, Partial<SpeechInputParent>, () => void, string]>([
    [
      "a microphone that was taken away",
      {},
      () => room.interruptMicrophone(),
      `interrupted "${sentence}"`,
    ],
    ["more than there is time for", { longestMs: 4000 }, () => {}, `tooLong "${sentence}"`],
    [
      "more than there is room for, up to a whole word",
      { longestText: 20 },
      () => {},
      'tooLong "I am not allergic to"',
    ],
    ["an app that was left", {}, () => void input.abandon(), `left "${sentence}"`],
  ])("%s", async (_case, limits, breakOff, expected) => {
    Object.assign(parent, limits);
    await start();
    await say([sentence], 0, 1000);
    breakOff();
    await reach("idle");
    expect(events.filter((event) => event.includes('"'))).toEqual([expected]);
  });
});

describe("when nobody speaks", () => {
  it("explains it after a while, and doesn't take its own cue for speech", async () => {
    await start();
    await pass(4000);
    expect(events).toEqual(["stopping", "tells silence", "idle"]);
  });

  it("says by its sound that nothing was heard when it is stopped", async () => {
    await start();
    await stop();
    expect(events).toEqual(["stopping", "stop-bad cue", "idle"]);
  });
});

describe("leaving", () => {
  it("forgets a recording without words, and the next one begins anew", async () => {
    await start();
    room.say("Take two pills.");
    await pass(100);
    expect(input.abandon()).toBe(true);
    await pass(100_000);
    expect([room.open, ...events.splice(0)]).toEqual([0, "idle"]);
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
    await pass(1000);
    expect([room.open, ...events]).toEqual([0, "starting", "idle"]);
  });

  it("hands nothing over to a screen that has gone", async () => {
    await start();
    await say(["Take two pills."]);
    void input.stop();
    input.dispose();
    await pass(20_000);
    expect(events).toEqual(["stopping", "idle"]);
  });
});

it.each<[string, () => void, string[]]>([
  ["a refused question", () => (parent.onRequestPermissions = async () => false), ["idle"]],
  [
    "a microphone that can't be had",
    () => (room.onOpen = () => Promise.reject(new Error())),
    ["idle", "tells refusal"],
  ],
])("is ready again after %s", async (_case, prepare, expected) => {
  prepare();
  await input.start();
  expect([room.open, ...events]).toEqual([0, "starting", ...expected]);
});
