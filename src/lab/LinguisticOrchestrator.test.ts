import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { LabSessionSettings } from "#/offline/contract/labSettings";
import { LinguisticExecutionError } from "#/offline/contract/LinguisticExecutionError";
import { PipelineOperation } from "#/offline/contract/PipelineOperation";
import { createAudioOwnership, type AudioSession } from "#/platform/audioSession/audioSession";
import { ConversationDevice } from "#/platform/conversationAudio/ConversationDevice";
import { PcmStreams } from "#/platform/conversationAudio/PcmStreams";
import { wait } from "#/platform/scheduling/wait";
import { labSettings } from "#/testing/labPipeline";
import { ScriptedRoom } from "#/testing/ScriptedRoom";
import { NativeAudioIO } from "./audio/NativeAudioIO";
import { LinguisticOrchestrator } from "./LinguisticOrchestrator";
import type { OrchestratorState, StartOptions } from "./orchestratorContract";
import { ScriptedExecutor } from "./ScriptedExecutor";
import { SpeechPlaybackQueue } from "./speech/SpeechPlaybackQueue";

const settings = labSettings();
const [english] = settings.languagePair;

const general = "Unable to continue. Start or submit again.";

let room: ScriptedRoom;
let executor: ScriptedExecutor;
let lab: LinguisticOrchestrator;
let createSession: (cleanUp: () => Promise<void>) => AudioSession;
let isAllowed: Promise<boolean>;
let state: OrchestratorState;
let phases: string[];

beforeEach(() => {
  vi.useFakeTimers();
  room = new ScriptedRoom();
  executor = new ScriptedExecutor();
  createSession = createAudioOwnership();
  isAllowed = Promise.resolve(true);
  const io = new NativeAudioIO({
    audio: new ConversationDevice({ ...room, capture: room.microphone }),
    player: new PcmStreams(room.loudspeaker, room.voice),
    createSession,
    requestPermission: () => isAllowed,
    openSpeechDetector: () => Promise.reject(new Error()),
  });
  lab = new LinguisticOrchestrator({
    executor,
    audio: io,
    speech: new SpeechPlaybackQueue(io),
    offlineAvailability: async () => ({ available: true, missing: [] }),
  });
  state = lab.state.get();
  phases = [];
  lab.state.subscribe(() => {
    state = lab.state.get();
    if (phases.at(-1) !== state.phase) phases.push(state.phase);
  });
});
afterEach(() => {
  room.close();
  vi.useRealTimers();
});

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
/** Begins to listen, with its cue. */
async function start(options: StartOptions = {}, changes: Partial<LabSessionSettings> = {}) {
  void lab.start({ ...settings, ...changes }, options);
  await pass(options.text === undefined ? 600 : 0);
}
async function speak(milliseconds: number) {
  room.say("word", { wordMs: milliseconds });
  await pass(milliseconds);
}
/** What the phone has played since the last call. */
const heard = () =>
  room.spoken
    .splice(0)
    .map(({ what, isWhole }) => (what === "resume" ? "cue" : isWhole ? what : `${what} …`));
/** The texts on the screen. */
const shown = () =>
  state.segments.map(({ sourceText, translation, playback }) =>
    [sourceText, translation?.text, playback].filter(Boolean).join(" | "),
  );

/** Sound has just reached the executor. */
const isHearing = () => Date.now() - executor.heardAt < 200;

describe("a conversation", () => {
  it("grows, is translated as it grows, and is spoken in the order in which it was said", async () => {
    await start();
    expect([state.phase, state.manualTurn, ...heard()]).toEqual(["listening", false, "cue"]);
    await speak(500);
    executor.hear("a", "Are you", { final: false });
    await pass(100);
    expect(shown()).toEqual(["Are you | es(Are you) | idle"]);
    executor.translationMs = (text) => (text.startsWith("Are") ? 2000 : 100);
    await speak(500);
    executor.hear("a", "Are you in pain?", { revision: 2 });
    executor.hear("b", "Where?");
    await pass(500);
    expect(state.turnSilence).toEqual({ remainingMs: 500, timeoutMs: 1000 });
    await pass(1000);
    expect([state.phase, shown()[1]]).toEqual(["processing", "Where? | es(Where?) | ready"]);
    await pass(4000);
    expect(heard()).toEqual(["es(Are you in pain?)", "es(Where?)", "cue"]);
    expect([state.phase, state.turnSilence]).toEqual(["listening", undefined]);

    // The next speaker answers in the other language, in a bubble of his own.
    await speak(300);
    executor.hear("c", "Aquí.", { language: "es-ES" });
    await pass(3000);
    expect(heard()).toEqual(["en(Aquí.)", "cue"]);
    expect(new Set(state.segments.map(({ bubbleId }) => bubbleId)).size).toBe(2);
  });

  it("goes on with the next speaker when the phone is interrupted", async () => {
    await start();
    await speak(300);
    executor.hear("a", "One.");
    executor.hear("b", "Two.");
    await pass(1400);
    expect(state.phase).toBe("playback");
    lab.interruptPlayback();
    await pass(1000);
    expect(shown()).toEqual(["One. | es(One.) | interrupted", "Two. | es(Two.) | interrupted"]);
    expect([state.phase, ...heard()]).toEqual(["listening", "cue", "es(One.) …", "cue"]);
    // A turn without speech.
    void lab.finishTurn();
    await pass(1000);
    await speak(300);
    executor.hear("c", "Three.");
    await pass(3000);
    expect(heard()).toEqual(["cue", "es(Three.)", "cue"]);
  });

  it("ends the next turn, too, after a press just before the phone listened again", async () => {
    await start();
    await speak(300);
    executor.hear("a", "One.");
    await pass(2200);
    void lab.finishTurn();
    await pass(1000);
    await speak(300);
    executor.hear("b", "Two.");
    await pass(3000);
    expect(shown()).toEqual(["One. | es(One.) | played", "Two. | es(Two.) | played"]);
  });

  it("doesn't say that it listens before it does, whatever is pressed meanwhile", async () => {
    let allow = (_is: boolean) => {};
    isAllowed = new Promise((resolve) => (allow = resolve));
    await start();
    void lab.finishTurn();
    await pass(500);
    expect(state.phase).toBe("initializing");
    allow(true);
    await pass(600);
    expect([state.phase, isHearing()]).toEqual(["listening", true]);
  });

  it("doesn't listen to itself when something else is played right after an interruption", async () => {
    await start({ text: "Hello" });
    await pass(2000);
    await start();
    await speak(300);
    executor.hear("a", "One.");
    await pass(1300);
    executor.resumeTranscription = () => wait(300);
    lab.interruptPlayback();
    await pass(100);
    void lab.replay(state.segments[0]!, { playSource: false, settings });
    await pass(600);
    expect([state.phase, isHearing(), ...shown()]).toEqual([
      "playback",
      false,
      "Hello | es(Hello) | playing",
      "One. | es(One.) | interrupted",
    ]);
    await pass(1500);
    expect([state.phase, isHearing()]).toEqual(["listening", true]);
  });

  it("still speaks a finished text whose speaker is corrected while its speech is made", async () => {
    await start();
    await speak(300);
    const former = new PipelineOperation("1", { onCancel() {}, onFinished() {} });
    const result = { resultId: "a", text: "One.", language: "en-US", final: true };
    const place = { offsetMs: 500, durationMs: 300 };
    executor.opening?.onTranscription({ ...result, ...place, revision: 1 }, former);
    const value = { text: "es(One.)", language: "es-ES" };
    former.acceptOutput({ stageId: "translator", value, audioChunkCount: 0 });
    await pass(0);
    former.fail(new Error("overtaken"), true);
    executor.hear("a", "One.", { revision: 2, speakerId: "Guest-2" });
    await pass(3000);
    expect([state.error, state.segments[0]?.speakerId]).toEqual([undefined, "Guest-2"]);
    expect(heard()).toEqual(["cue", "es(One.)", "cue"]);
  });

  it("ends the turn of a speaker whose sound is below the speech threshold", async () => {
    await start();
    await pass(500);
    executor.hear("a", "I feel", { final: false });
    await pass(800);
    executor.hear("a", "I feel faint.", { revision: 2 });
    await pass(700);
    expect(heard()).toEqual(["cue"]);
    await pass(2500);
    expect(heard()).toEqual(["es(I feel faint.)", "cue"]);
  });

  it.each([
    ["with", true],
    ["without", false],
  ])("ends a turn beside a talking neighbour, %s partial texts", async (_, hasPartials) => {
    await start();
    const neighbour = setInterval(() => room.makeNoise(600, 360, true), 1000);
    await speak(700);
    if (hasPartials) executor.hear("a", "Where", { final: false });
    await speak(700);
    executor.hear("a", "Where is it?", { revision: 2 });
    await pass(2000);
    clearInterval(neighbour);
    expect(state.phase).toBe("playback");
  });

  it("takes no half of an answer that began before the phone was silent, and asks for it again", async () => {
    await start();
    await speak(300);
    executor.hear("a", "Does it hurt?");
    await pass(1800);
    // "No, it hurts."
    await speak(700);
    expect(state.phase).toBe("listening");
    executor.hear("b", "it hurts.", { language: "es-ES", durationMs: 100 });
    expect([state.hasMissedSomebody, state.segments.length]).toEqual([true, 1]);
    await pass(1000);
    await speak(300);
    executor.hear("c", "No, me duele.", { language: "es-ES" });
    expect(state.hasMissedSomebody).toBe(false);
    await pass(3000);
    expect(shown()).toEqual([
      "Does it hurt? | es(Does it hurt?) | played",
      "No, me duele. | en(No, me duele.) | played",
    ]);
  });

  it("takes no half of a sentence into which something is played again", async () => {
    await start();
    await speak(300);
    executor.hear("a", "One.");
    await pass(3000);
    await speak(300);
    executor.hear("b", "Do not", { final: false });
    executor.onPause = async () => executor.hear("b", "Do not take.", { revision: 2 });
    void lab.replay(state.segments[0]!, { playSource: false, settings });
    await pass(2000);
    expect([state.phase, state.hasMissedSomebody, ...shown()]).toEqual([
      "listening",
      true,
      "One. | es(One.) | played",
      "Do not | idle",
    ]);
    expect(state.segments[1]?.lacks).toBe("end");
  });

  it("asks for what was said over a line that has become silent", async () => {
    await start();
    await speak(300);
    executor.opening?.onSilence?.(true);
    expect([state.isLineSlow, state.hasMissedSomebody]).toEqual([true, true]);
    executor.hear("a", "One.");
    expect(state.hasMissedSomebody).toBe(false);
  });

  /** Lets the test decide what becomes of the operation. */
  const sayTo = (operation: PipelineOperation) =>
    executor.opening?.onTranscription(
      {
        resultId: "a",
        revision: 1,
        text: "One.",
        language: "en-US",
        final: true,
        offsetMs: 0,
        durationMs: 300,
      },
      operation,
    );

  it.each([
    ["translation", () => {}, { lacks: "translation" }],
    [
      "newer text that was announced",
      (operation: PipelineOperation) => operation.fail(new Error("overtaken"), true),
      { lacks: "translation" },
    ],
    [
      "voice",
      (operation: PipelineOperation) => {
        const value = { text: "es(One.)", language: "es-ES" };
        operation.acceptOutput({ stageId: "translator", value, audioChunkCount: 0 });
      },
      { playback: "failed" },
    ],
  ])("says so after ten seconds without a %s, and listens on", async (_, happens, outcome) => {
    await start();
    await speak(300);
    const operation = new PipelineOperation("1", { onCancel() {}, onFinished() {} });
    sayTo(operation);
    happens(operation);
    await pass(1000);
    await pass(8500);
    expect([state.phase, isHearing()]).toEqual(["processing", false]);
    await pass(1000);
    expect([state.phase, isHearing(), state.error]).toEqual(["listening", true, undefined]);
    expect(state.segments).toEqual([expect.objectContaining(outcome)]);
  });

  it("listens on after words in a third language, which it neither translates nor speaks", async () => {
    await start();
    await speak(300);
    executor.hear("a", "Ja", { language: "sv-SE", detectedLanguage: "sv" });
    await pass(1000);
    await pass(500);
    expect(shown()).toEqual(["Ja | idle"]);
    expect([state.phase, state.segments[0]?.language]).toEqual([
      "listening",
      { status: "outsideSelection", language: "sv" },
    ]);
  });

  it("takes a short word on the device for the language of the rest of its bubble", async () => {
    await start({ executionMode: "offline" });
    await speak(300);
    executor.hear("a", "I have had a headache");
    executor.hear("b", "so", { language: "", offsetMs: 600 });
    await pass(200);
    expect(shown()).toEqual([
      "I have had a headache | es(I have had a headache) | ready",
      "so | es(so) | ready",
    ]);
    expect(state.segments[1]?.language).toEqual({ status: "inferred", language: "en-US" });
  });
});

describe("a turn that is ended by hand", () => {
  /** The hub sends the last words only once it knows that the input is over. */
  const saveLastWords = () => {
    executor.onPause = async () => {
      executor.hear("a", "I am not allergic", { revision: 2 });
    };
  };

  it("counts to its last word, and then the microphone is off for good", async () => {
    await start({ sourceSide: 0 });
    expect([state.manualTurn, state.recordingSide]).toEqual([true, 0]);
    await speak(500);
    executor.hear("a", "I am", { final: false });
    saveLastWords();
    void lab.finishTurn();
    void lab.finishTurn();
    await pass(10);
    expect([state.phase, room.open]).toEqual(["processing", 0]);
    await pass(2000);
    expect(heard()).toEqual(["cue", "es(I am not allergic)"]);
    expect(shown()).toEqual(["I am not allergic | es(I am not allergic) | played"]);
    expect([state.active, state.phase, executor.events.at(-1)]).toEqual([false, "idle", "closes"]);
  });

  it("may be over before the phone has said that it listens", async () => {
    void lab.start(settings, { sourceSide: 0 });
    await pass(150);
    await speak(200);
    executor.hear("a", "No.");
    void lab.finishTurn();
    await pass(400);
    expect([state.phase, ...shown()]).toEqual(["playback", "No. | es(No.) | playing"]);
  });

  it("may be over before the session is open", async () => {
    let open = () => {};
    executor.onOpen = () => new Promise((resolve) => (open = resolve));
    await start({ sourceSide: 0 });
    await speak(300);
    void lab.finishTurn();
    saveLastWords();
    await pass(500);
    expect([state.active, state.phase]).toEqual([true, "processing"]);
    open();
    await pass(2000);
    expect([state.active, ...shown()]).toEqual([
      false,
      "I am not allergic | es(I am not allergic) | played",
    ]);
  });

  it.each([
    ["comes late", 4000, "I am not | es(I am not) | played", undefined],
    ["never comes", 60_000, "I am | idle", "end"],
  ])("keeps what stood there when the last text %s", async (_, delayMs, kept, lacks) => {
    await start({ sourceSide: 0 });
    await speak(500);
    executor.hear("a", "I am", { final: false });
    void lab.finishTurn();
    await pass(100);
    setTimeout(() => executor.opening && executor.hear("a", "I am not", { revision: 2 }), delayMs);
    await pass(6000);
    expect([state.phase, ...shown(), state.segments[0]?.lacks]).toEqual(["idle", kept, lacks]);
  });

  it("waits for a text of what nobody has begun to write down", async () => {
    await start({ sourceSide: 0 });
    // A quiet room.
    await speak(200);
    void lab.finishTurn();
    await pass(2500);
    executor.hear("a", "No.");
    await pass(2000);
    expect([state.phase, ...shown()]).toEqual(["idle", "No. | es(No.) | played"]);
  });

  it("is to be said again when the line died after its first sentence", async () => {
    await start({ sourceSide: 0 });
    await speak(500);
    executor.hear("a", "Take two.");
    await pass(600);
    executor.hasArrived = false;
    await speak(500);
    void lab.finishTurn();
    await pass(7000);
    expect([state.active, state.hasMissedSomebody, ...shown()]).toEqual([
      false,
      true,
      "Take two. | es(Take two.) | played",
    ]);
  });

  it("is to be said again when nothing of it was understood", async () => {
    await start({ sourceSide: 0 });
    await speak(500);
    void lab.finishTurn();
    await pass(6000);
    expect([state.active, state.hasMissedSomebody, ...shown()]).toEqual([false, true]);
    await start({ sourceSide: 0 });
    expect(state.hasMissedSomebody).toBe(false);
  });

  it("is written down to its end when a dictation is ended by the button", async () => {
    await start({}, { mode: "dictate", automaticPlayback: false });
    await speak(500);
    executor.hear("a", "I am", { final: false });
    saveLastWords();
    void lab.endSession();
    await pass(1500);
    expect([state.active, ...shown()]).toEqual([false, "I am not allergic | idle"]);
    expect([room.open, ...heard()]).toEqual([0, "cue", "stop-good"]);
  });

  it("ends at once when the button is pressed again", async () => {
    await start({}, { mode: "dictate" });
    executor.onPause = () => new Promise(() => {});
    void lab.endSession();
    await pass(100);
    expect(state.active).toBe(true);
    void lab.endSession();
    expect(state.active).toBe(false);
  });
});

describe("a typed turn", () => {
  it("is translated and spoken, whatever comes of closing its session", async () => {
    executor.onClose = () => Promise.reject(new Error("lost"));
    await start({ text: " Hello " });
    await pass(2000);
    expect(shown()).toEqual(["Hello | es(Hello) | played"]);
    expect(heard()).toEqual(["es(Hello)"]);
    expect([state.active, state.error, phases]).toEqual([
      false,
      undefined,
      ["initializing", "playback", "processing", "idle"],
    ]);
  });

  it("asks whose language it is in when that isn't sure", async () => {
    executor.evidence = {
      language: "en",
      score: 0.9,
      alternatives: [{ language: "es", score: 0.85 }],
    };
    await start({ text: "No" });
    expect([state.phase, state.textLanguageSelectionRequired]).toEqual(["processing", true]);
    await pass(60_000);
    void lab.chooseTextLanguage(1, "No.");
    await pass(2000);
    expect([state.textLanguageSelectionRequired, ...shown()]).toEqual([
      false,
      "No. | en(No.) | played",
    ]);
  });

  it("leaves a text that can't be translated where it was typed", async () => {
    executor.translationMs = () => {
      throw new Error("no translation");
    };
    await start({ text: "Hello" });
    await pass(100);
    expect([state.phase, state.error, ...shown()]).toEqual(["error", general]);
  });

  it("begins neither with nothing but spaces nor while another interaction is active", async () => {
    await start({ text: "  " });
    expect(phases).toEqual([]);
    await start();
    await start({ text: "Hello" });
    expect([state.input, executor.events]).toEqual(["spoken", ["opens lab-online"]]);
  });
});

describe("stopping", () => {
  it("leaves no sentence under the translation of another one", async () => {
    await start();
    await speak(300);
    executor.translationMs = (text) => (text.startsWith("Do") ? 5000 : 100);
    executor.hear("a", "Do not take the blue pill.");
    executor.hear("b", "Take the red one.", { offsetMs: 600 });
    await pass(200);
    expect(new Set(state.segments.map(({ bubbleId }) => bubbleId)).size).toBe(1);
    void lab.stop();
    expect(state.segments).toMatchObject([
      { lacks: "translation", bubbleId: "segment:1" },
      { translation: { text: "es(Take the red one.)" }, bubbleId: "segment:2" },
    ]);
  });

  it("says at once that nothing is active, so that the conversation can be cleared", async () => {
    await start();
    await speak(300);
    executor.hear("a", "One.");
    await pass(200);
    void lab.stop();
    expect([state.active, state.phase, shown()]).toEqual([
      false,
      "idle",
      ["One. | es(One.) | interrupted"],
    ]);
    lab.clearHistory();
    expect(state.segments).toEqual([]);
    await pass(0);
    expect(room.open).toBe(0);
  });

  it("lets the next start wait until everything is let go of", async () => {
    let close = () => {};
    executor.onClose = () => new Promise((resolve) => (close = resolve));
    await start();
    void lab.stop();
    await start({ text: "Hello" });
    expect([state.phase, executor.events.at(-1)]).toEqual(["initializing", "closes"]);
    close();
    await pass(2000);
    expect(shown()).toEqual(["Hello | es(Hello) | played"]);
  });

  it("leaves the next conversation its microphone when the last words were still being taken", async () => {
    await start({ sourceSide: 0 });
    void lab.finishTurn();
    await pass(10);
    void lab.stop();
    await start();
    await pass(500);
    expect([state.phase, isHearing()]).toEqual(["listening", true]);
  });

  it("begins nothing after the user was asked for the microphone on a screen that was left", async () => {
    let allow = (_is: boolean) => {};
    isAllowed = new Promise((resolve) => (allow = resolve));
    await start();
    void lab.stop();
    allow(true);
    await pass(1000);
    expect([state.active, room.open, ...heard()]).toEqual([false, 0]);
    room.close();
    expect(vi.getTimerCount()).toBe(0);
  });
});

describe("a failure", () => {
  it("leaves what a cut line broke off to be read: not translated, not spoken", async () => {
    await start();
    await speak(500);
    executor.hear("a", "One.");
    executor.hear("b", "I am", { final: false, offsetMs: 600 });
    await pass(200);
    executor.opening?.onFailure(new LinguisticExecutionError("Connection lost."));
    expect([state.active, state.phase, state.error]).toEqual([false, "error", "Connection lost."]);
    expect(shown()).toEqual(["One. | es(One.) | interrupted", "I am | idle"]);
    await pass(5000);
    expect([room.open, ...heard()]).toEqual([0, "cue"]);
    await start();
    expect([state.phase, state.error]).toEqual(["listening", undefined]);
  });

  it.each<[string, () => void, string]>([
    ["a refused microphone", () => (isAllowed = Promise.resolve(false)), general],
    [
      "a session that can't be opened",
      () => (executor.onOpen = () => Promise.reject(new Error())),
      general,
    ],
    [
      "a missing model",
      () =>
        (executor.onOpen = () =>
          Promise.reject(new LinguisticExecutionError("offline_modelsRequired"))),
      "offline_modelsRequired",
    ],
    [
      "a model that fails while somebody speaks",
      () => {
        executor.appendAudio = () =>
          Promise.reject(new LinguisticExecutionError("offline_modelIncompatible"));
      },
      "offline_modelIncompatible",
    ],
    [
      "a call that takes the microphone",
      () => setTimeout(() => room.interruptMicrophone(true), 300),
      "Microphone audio stopped. Start again.",
    ],
    [
      "a headset that is pulled while people may speak",
      () => setTimeout(() => room.interruptMicrophone(), 300),
      "Microphone audio stopped. Start again.",
    ],
    [
      "a microphone that falls silent",
      () => room.loseSound(20_000),
      "Microphone audio stopped. Start again.",
    ],
    [
      "another room that takes the audio",
      () => setTimeout(() => void createSession(async () => {}).acquire(), 50),
      "Microphone audio stopped. Start again.",
    ],
  ])("tells %s, and lets go of everything", async (_case, prepare, error) => {
    prepare();
    await start();
    await pass(17_000);
    expect([state.active, state.phase, state.error]).toEqual([false, "error", error]);
    expect([room.open, executor.opening]).toEqual([0, undefined]);
  });

  it("keeps a text whose speech can't be made", async () => {
    executor.onSpeech = () => new Uint8Array();
    await start({ text: "Hello" });
    await pass(1000);
    expect([state.error, ...shown()]).toEqual([
      "Speech generation failed. Committed text has been kept.",
      "Hello | es(Hello) | failed",
    ]);
  });
});

describe("hearing it again", () => {
  const replay = async (playSource = false, confirmLanguage = async () => true) => {
    void lab.replay(state.segments[0]!, { playSource, settings, confirmLanguage });
    await pass(1500);
    return heard();
  };

  it("costs nothing but the first time", async () => {
    await start({ text: "Hello" });
    await pass(2000);
    heard();
    executor.events.length = 0;
    expect(await replay()).toEqual(["es(Hello)"]);
    expect(executor.events).toEqual([]);
    expect(await replay(true)).toEqual(["Hello"]);
    expect(executor.events).toEqual(["opens lab-speech", "replay: Hello", "closes"]);
    expect([state.active, state.phase]).toEqual([false, "idle"]);
    lab.clearHistory();
  });

  it("stays silent when the language can't be had on the device", async () => {
    await start({ text: "Hello" }, { automaticPlayback: false });
    await pass(2000);
    expect(await replay(false, async () => false)).toEqual([]);
    expect([state.active, state.error]).toEqual([false, undefined]);
  });

  it("happens within a conversation, which then goes on", async () => {
    await start({ text: "Hello" });
    await pass(2000);
    await start();
    heard();
    expect(await replay()).toEqual(["es(Hello)", "cue"]);
    expect([state.active, state.phase]).toEqual([true, "listening"]);
  });

  it("ends a conversation in other languages", async () => {
    await start({ text: "Hello" });
    await pass(2000);
    const swedish = { name: "Swedish", cultureCode: "sv-SE", translationCode: "sv" };
    await start({}, { languagePair: [english, swedish] });
    expect(await replay()).toContain("es(Hello)");
    expect([state.active, room.open]).toEqual([false, 0]);
  });
});
