import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { clock } from "#/platform/scheduling/clock";
import { wait } from "#/platform/scheduling/wait";
import { language } from "#/testing/language";
import { ScriptedConversation } from "./ScriptedConversation";
import { describeSide } from "./turns/languageSides";

let script: ScriptedConversation;
let close: () => void;

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const speak = (ms: number) => {
  script.room.say("…", { wordMs: ms });
  return pass(ms);
};
/** A sentence with the pause that ends it. */
const say = (ms: number) => speak(ms).then(() => pass(600));
/** How much speech the hub got, rounded. */
const heardMs = (stream?: number) => Math.round(script.heardMs(stream) / 100) * 100;
/** A headset is pulled, and the device's own microphone takes over after a while. */
const changeMicrophone = (ms: number) => {
  script.room.onOpen = () => wait(ms);
  script.room.interruptMicrophone();
};
const state = () => script.conversation.state.get();
const bubbles = () =>
  state().turns.map((turn) => `${turn.speaker}: ${turn.sourceText} ${turn.translatedText}`);
beforeEach(() => {
  vi.useFakeTimers();
  script = new ScriptedConversation();
  close = script.conversation.open({ recognizerMode: "conversation_transcriber" });
});
afterEach(async () => {
  close();
  await pass(20_000);
  script.room.close();
  vi.useRealTimers();
});

async function start(): Promise<void> {
  const starting = script.conversation.start();
  await pass(1000);
  expect(await starting).toBe(true);
  expect(script.takeEvents()).toEqual(["start cue"]);
}

it("shows a sentence, speaks its translation, and then unmutes the microphone", async () => {
  await start();
  expect(state().activity).toBe("listening");
  await speak(600);
  script.tell("recognizing");
  script.recognize("Where does");
  await pass(400);
  expect(bubbles()).toEqual(["driver: Where does <Where does>"]);
  const [preview] = state().turns;
  script.tell("finalizing");
  // The microphone stays on until the voice begins, for a further sentence.
  expect(state()).toMatchObject({ activity: "listening" });
  script.askToSpeak("t1", "Where does it hurt?");
  await pass(1000);
  expect(state()).toMatchObject({ activity: "speaking" });
  expect(state().turns).toMatchObject([{ id: preview?.id, bubbleState: "finalized" }]);
  // The microphone is muted meanwhile.
  const before = heardMs();
  await speak(500);
  expect(heardMs()).toBe(before);
  await pass(1700);
  expect(script.events).toEqual(['says "<Where does it hurt?>"', "start cue"]);
});

async function typeHello(): Promise<void> {
  void script.conversation.submitText("Hello", "driver");
  await pass(2000);
  expect(script.takeEvents()).toEqual(['says "<Hello>"']);
}

describe("loses no word", () => {
  it("said while the first connection is made", async () => {
    let connect = () => {};
    script.prepareHub = (hub) => {
      hub.onStart = () => new Promise((resolve) => (connect = resolve));
    };
    await start();
    expect(state()).toMatchObject({ activity: "starting" });
    await speak(2000);
    connect();
    await pass(200);
    expect(heardMs()).toBe(2000);
  });

  it("without a notice when the connection is lost, and sends its repetition over the new one", async () => {
    await start();
    await say(1500);
    script.recognize("Sit down and do not move");
    script.finalize("t1", "Sit down");
    await speak(400);
    script.recognize("and do not");
    script.hub.lose();
    expect(state()).toMatchObject({ activity: "starting", hasMissedAnswer: true });
    await speak(600);
    script.hub.comeBack();
    await pass(400);
    // The turn that was finished before is still spoken.
    await pass(2000);
    expect([heardMs(), ...script.events]).toEqual([0, 'says "<Sit down>"', "start cue"]);
    await speak(1000);
    script.recognize("And do not move");
    expect([heardMs(), state().hasMissedAnswer]).toEqual([1000, false]);
    expect(state().turns).toMatchObject([
      { bubbleState: "finalized" },
      { sourceText: "and do not", bubbleState: "brokenOff" },
      { bubbleState: "preview" },
    ]);
  });

  it("said before the stop button was pressed", async () => {
    await start();
    await speak(990);
    script.recognize("It hurts");
    const stopped = script.conversation.stop();
    await pass(300);
    expect([heardMs(), script.hub.uploads.at(-1)?.at(-1)]).toEqual([1000, "end"]);
    script.finalize("t1", "It hurts here.");
    await pass(300);
    await stopped;
    await pass(20_000);
    expect(bubbles()).toEqual(["driver: It hurts here. <It hurts here.>"]);
    expect(script.events).toEqual(["stop cue"]);
  });

  it("whose text comes late after the stop button, but translates half a sentence only on request", async () => {
    await start();
    await speak(1000);
    void script.conversation.stop();
    await pass(2500);
    script.recognize("Don't take");
    await pass(2000);
    script.finalize("t1", "Don't take these.");
    await pass(500);
    expect(state().activity).toBe("off");
    expect(bubbles()).toEqual(["driver: Don't take these. <Don't take these.>"]);

    script.takeEvents();
    await start();
    await speak(1000);
    script.recognize("Don't take");
    void script.conversation.stop();
    await pass(5500);
    expect(state().turns[1]).toMatchObject({ bubbleState: "brokenOff" });
    expect([state().hasMissedAnswer, script.log.length]).toEqual([true, 1]);
  });

  it.each([
    ["a short one", 120, ["Yes."]],
    ["two in one breath", 2400, ["Do not take this.", "Before meals take the red one."]],
  ])(
    "of %s before the stop button was pressed, while the next conversation could start",
    async (_case, ms, texts) => {
      await start();
      await speak(ms);
      void script.conversation.stop();
      await pass(600);
      expect(state()).toMatchObject({ activity: "off", isActive: false });
      for (const [at, text] of texts.entries()) {
        await pass(700);
        script.finalize(`t${at}`, text);
      }
      await pass(2000);
      expect(script.log.map(({ sourceText }) => sourceText)).toEqual(texts);
      expect(script.sent("StopSession")).toHaveLength(1);
    },
  );

  it("of a conversation that starts before the last texts of the previous one", async () => {
    await start();
    await speak(600);
    void script.conversation.stop();
    await pass(500);
    void script.conversation.start();
    await pass(500);
    await speak(400);
    script.finalize("t1", "It hurts here.");
    await pass(3000);
    expect(state()).toMatchObject({ activity: "listening", turns: [{}] });
    expect([script.connections, heardMs()]).toEqual([2, 400]);
  });

  it("of short conversations that follow each other at once", async () => {
    for (let times = 0; times < 2; times += 1) {
      await start();
      await speak(600);
      void script.conversation.stop();
      await pass(300);
      script.takeEvents();
    }
    await start();
    script.finalize("t1", "Breathe in.");
    await pass(2000);
    expect([script.connections, heardMs()]).toEqual([2, 600]);
    script.finalize("t2", "And out.");
    await pass(2000);
    expect(script.log.map(({ sourceText }) => sourceText)).toEqual(["Breathe in.", "And out."]);
    expect([script.connections, state().activity]).toEqual([3, "listening"]);
  });

  it("said before the stop button was pressed, when the screen is closed at once", async () => {
    await start();
    await speak(1000);
    script.recognize("It hurts");
    void script.conversation.stop();
    await pass(100);
    close();
    script.finalize("t1", "It hurts here.");
    await pass(1000);
    expect(script.log).toMatchObject([{ sourceText: "It hurts here." }]);
    expect(state().turns).toEqual([]);
  });

  it("but closes the connection without the last texts when the app goes to the background", async () => {
    await start();
    await speak(600);
    void script.conversation.stop();
    await pass(500);
    expect(script.sent("StopSession")).toEqual([]);
    script.hideApp();
    await pass(0);
    expect(script.sent("StopSession")).toHaveLength(1);
  });

  it("when the conversation breaks off, but translates half a sentence only on request", async () => {
    await start();
    await speak(1000);
    script.recognize("Don't take");
    script.tell("error", "backend_error");
    await pass(1000);
    const [turn] = state().turns;
    expect(turn).toMatchObject({
      sourceText: "Don't take",
      translatedText: "",
      bubbleState: "brokenOff",
    });
    expect(script.log).toEqual([]);
    void script.conversation.retryTranslation(turn?.id ?? "");
    await pass(10);
    expect(bubbles()).toEqual(["driver: Don't take <Don't take>"]);
  });
});

it("shows that it listens from the start cue on, even if the hub doesn't report it", async () => {
  script.prepareHub = (hub) => {
    hub.onSend = async () => null;
  };
  await start();
  await pass(1000);
  expect(state().activity).toBe("listening");
  script.tell("listening");
  expect(state().activity).toBe("listening");
});

describe("takes no half of a sentence for a whole one", () => {
  const isMissed = () => state().hasMissedAnswer;
  const playbacks = () => script.sent<{ turnId: string }>("HandsFreePlaybackCompleted");

  it("but waits for the end of a quick answer, and speaks both translations in turn", async () => {
    await start();
    await say(600);
    await speak(200);
    script.tell("finalizing");
    script.askToSpeak("t1", "Does it hurt?");
    await speak(400);
    expect([state().activity, ...script.events]).toEqual(["listening"]);
    await pass(1000);
    expect([heardMs(), state().activity]).toEqual([1200, "speaking"]);
    script.askToSpeak("t2", "No, it doesn't.", { languageCode: "sv-SE", speakerId: "Guest-2" });
    await pass(3000);
    expect(script.events).toEqual([
      'says "<Does it hurt?>"',
      'says "<No, it doesn\'t.>"',
      "start cue",
    ]);
    expect(playbacks().map(({ turnId }) => turnId)).toEqual(["t1", "t2"]);
    expect(isMissed()).toBe(false);
  });

  it("nor interrupts a speaker while the hub finishes one sentence after the other", async () => {
    await start();
    await speak(1600);
    for (const turnId of ["t1", "t2"]) {
      script.finalize(turnId, `${turnId}.`);
      if (turnId === "t1") script.requestPlayback(turnId);
      for (const text of ["and", "and then", "and then two"]) {
        await speak(400);
        script.recognize(text);
      }
    }
    script.finalize("t3", "t3.");
    expect([heardMs(), ...script.events]).toEqual([4000]);
    await pass(1000);
    expect([isMissed(), ...script.events]).toEqual([false, 'says "<t1.> <t2.> <t3.>"']);
  });

  it("nor speaks while the first word of the next sentence is still to come from the hub", async () => {
    await start();
    await speak(600);
    script.recognize("Take two.");
    await pass(300);
    script.finalize("t1", "Take two.");
    await pass(700);
    await speak(400);
    script.requestPlayback("t1");
    await speak(400);
    script.recognize("But not");
    await speak(600);
    script.finalize("t2", "But not now.");
    expect([isMissed(), heardMs(), ...script.events]).toEqual([false, 2000]);
  });

  it("when it begins before the phone has finished speaking", async () => {
    await start();
    script.askToSpeak("t1", "Does it hurt?");
    await pass(1800);
    await speak(900);
    script.recognize("it hurts");
    expect([isMissed(), state().activity]).toEqual([true, "starting"]);
    await pass(1200);
    await speak(400);
    expect([isMissed(), heardMs()]).toEqual([true, 400]);
    script.recognize("No, it");
    expect([isMissed(), bubbles().length]).toEqual([false, 2]);
  });

  it("when a replay interrupts it, and asks the speaker to repeat it", async () => {
    await typeHello();
    await start();
    await speak(400);
    void script.conversation.replay(state().turns[0]?.id ?? "");
    await pass(800);
    script.finalize("t1", "Don't take");
    await pass(1000);
    expect(bubbles()).toEqual(["driver: Hello <Hello>"]);
    expect([isMissed(), script.hub.uploads.length]).toEqual([true, 2]);
    await speak(200);
    script.recognize("Don't take this");
    expect([bubbles().length, isMissed()]).toEqual([2, false]);
  });

  it("but takes a whole one that ended before a replay", async () => {
    await typeHello();
    await start();
    await say(400);
    void script.conversation.replay(state().turns[0]?.id ?? "");
    await pass(100);
    script.finalize("t1", "Don't take this.");
    await pass(2000);
    expect([bubbles().length, isMissed(), script.hub.uploads.length]).toEqual([2, false, 1]);
  });

  it("when another microphone takes over", async () => {
    await start();
    await speak(600);
    script.recognize("Don't take");
    changeMicrophone(700);
    expect(state().activity).toBe("starting");
    await pass(1000);
    expect([isMissed(), ...script.events]).toEqual([true, "start cue"]);
    await speak(400);
    expect(heardMs()).toBe(400);
    expect(state().turns).toMatchObject([{ sourceText: "Don't take", bubbleState: "brokenOff" }]);
    expect(script.log).toEqual([]);
  });
});

it("speaks a sentence once when the hub splits it, and its rest joins the bubble that is being prepared", async () => {
  await start();
  await speak(800);
  script.askToSpeak("t1", "Take one.");
  await pass(360);
  script.finalize("t2", "Before meals.");
  await pass(3000);
  expect(script.events.filter((event) => event.startsWith("says"))).toEqual([
    'says "<Take one.> <Before meals.>"',
  ]);
});

it("speaks a translation that the hub requested just before the connection was lost", async () => {
  await start();
  await speak(800);
  script.askToSpeak("t1", "Does it hurt?");
  script.hub.lose();
  script.hub.comeBack();
  script.hub.onSend = async (method) => method !== "HandsFreePlaybackStarted";
  await pass(1200);
  expect([state().activity, ...script.events]).toEqual(["speaking", 'says "<Does it hurt?>"']);
});

it("sends the hub what was said while the connection was lost", async () => {
  await start();
  await say(600);
  script.finalize("t1", "Hello.", { translatedText: "" });
  script.hub.lose();
  await say(600);
  await pass(7000);
  await say(800);
  script.hub.comeBack();
  await pass(1000);
  expect([heardMs(), state().hasMissedAnswer]).toEqual([1400, false]);
});

describe("answers every request to speak", () => {
  const answers = () =>
    ["HandsFreePlaybackCompleted", "HandsFreePlaybackFailed"].flatMap((method) =>
      script
        .sent<{ turnId: string; reason?: string }>(method)
        .map(({ turnId, reason = "completed" }) => `${turnId} ${reason}`),
    );

  async function ask(details?: object): Promise<void> {
    await start();
    await say(400);
    script.finalize("t1", "Hello.");
    script.requestPlayback("t1", details);
  }

  it("that a call interrupts, and shows a notice", async () => {
    await ask();
    await pass(800);
    script.room.voice.silence();
    await pass(1000);
    expect(script.events).toContain("tells that it wasn't spoken");
    expect(state().activity).toBe("listening");
  });

  it.each([
    ["spoken by the app", undefined, "t1 completed"],
    ["with its sound", { audioBase64: `data:,${btoa("sound")}` }, "t1 completed"],
    ["with the address of its sound", { audioUrl: "https://hub/1" }, "t1 completed"],
    ["whose sound is missing", { audioUrl: "https://hub/404" }, "t1 missing_audio_payload"],
    ["that names a file of the device", { audioUrl: "/etc/secret" }, "t1 missing_audio_payload"],
  ])("%s", async (_case, details, answer) => {
    await ask(details);
    await pass(3000);
    expect(answers()).toEqual([answer]);
    expect(state().activity).toBe("listening");
  });

  it("whose voice doesn't come", async () => {
    script.firstSoundMs = 60_000;
    await ask();
    await pass(7000);
    expect(answers()).toEqual(["t1 speech_generation_timeout"]);
    expect(script.events.slice(-2)).toEqual(["tells that it wasn't spoken", "start cue"]);
  });

  it("without waiting for the hub's answer to it", async () => {
    await start();
    let answer = (_isWanted: boolean) => {};
    script.hub.onSend = () => new Promise((resolve) => (answer = resolve));
    script.askToSpeak("t1", "Hello.");
    await pass(2000);
    expect([state().activity, ...answers()]).toEqual(["listening"]);
    answer(true);
    await pass(10);
    expect(answers()).toEqual(["t1 completed"]);
  });

  it.each([
    ["its own voice", undefined, ['says "<Hello.>"']],
    ["the hub's sound", { audioBase64: btoa("sound") }, []],
  ])("except for those that the hub has withdrawn, in %s", async (_case, details, heard) => {
    await start();
    script.hub.onSend = async () => false;
    await say(400);
    script.finalize("t1", "Hello.");
    script.requestPlayback("t1", details);
    await pass(2000);
    expect([state().activity, ...answers()]).toEqual(["listening"]);
    expect(script.events).toEqual([...heard, "start cue"]);
  });

  it("once each, however the hub counts its turns", async () => {
    await start();
    script.finalize("1", "Hello.", { recognitionGeneration: 1 });
    script.finalize("2", "Hej.", {
      recognitionGeneration: 2,
      languageCode: "sv-SE",
      speakerId: "Guest-2",
    });
    const details = { audioSource: "client_tts_required", recognitionGeneration: 1 };
    script.requestPlayback("1", details);
    await pass(1100);
    script.requestPlayback("2", { ...details, recognitionGeneration: 2 });
    await pass(2000);
    script.hub.lose();
    script.hub.comeBack();
    await pass(10);
    script.askToSpeak("1", "Bye.");
    await pass(2000);
    expect(answers()).toEqual(["1 completed", "2 completed", "1 completed"]);
    expect(bubbles()).toHaveLength(3);
    expect(script.log).toHaveLength(3);
  });

  it("in a language that no machine speaks, and says so once", async () => {
    const { sides } = script.settings;
    const responder = describeSide(language("so-SO"));
    if (sides) script.changeSettings({ sides: { ...sides, responder } });
    await start();
    for (const turnId of ["t1", "t2"]) {
      script.askToSpeak(turnId, "Hello.");
      await pass(1000);
    }
    expect(answers()).toEqual(["t1 missing_audio_payload", "t2 missing_audio_payload"]);
    expect(bubbles()).toHaveLength(2);
    expect(script.told.map(({ what }) => what)).toEqual(["tells that there is no voice"]);
    // One cue for each turn, after the one of the start.
    expect(script.room.spoken.map(({ what }) => what)).toEqual(["resume", "resume", "resume"]);
  });

  it("that comes twice, for an unknown turn, or too late", async () => {
    await ask();
    await pass(300);
    script.requestPlayback("t1");
    await pass(2000);
    script.requestPlayback("t0");
    void script.conversation.leave("screen_blur");
    await pass(100);
    expect(answers()).toEqual([
      "t1 completed",
      "t1 completed",
      "t0 client_request_rejected_turn_mismatch",
    ]);
  });

  it.each<["replay" | "discard", number]>([
    ["replay", 0],
    ["discard", 0],
    ["replay", 1],
  ])("that still waits when a press on %s stops the first one", async (action, at) => {
    await start();
    const patient = { languageCode: "sv-SE", speakerId: "Guest-2" };
    script.finalize("t1", "Does it hurt?");
    script.finalize("t2", "Yes.", patient);
    script.finalize("t3", "Where?");
    script.requestPlayback("t1");
    await pass(800);
    void script.conversation[action](state().turns[at]?.id ?? "");
    await pass(100);
    for (const turnId of ["t2", "t3"]) script.requestPlayback(turnId);
    await pass(4000);
    const heard = ["Does it hurt?", "Yes.", "Where?"].map((text) => `says "<${text}>"`);
    expect(script.events).toEqual([...heard, "start cue"]);
  });

  it("also when the user stops it, replays another bubble or discards it", async () => {
    await ask();
    await pass(800);
    const id = state().turns[0]?.id ?? "";
    void script.conversation.replay(id);
    await pass(300);
    expect(answers()).toEqual(["t1 client_playback_cancelled"]);
    expect(state().activity).toBe("listening");

    script.askToSpeak("t2", "Hello again.", { speakerId: "Guest-2", languageCode: "sv-SE" });
    await pass(800);
    void script.conversation.replay(id);
    await pass(100);
    script.requestPlayback("t2");
    await pass(2000);
    expect(answers().slice(1)).toEqual([
      "t2 manual_playback_superseded",
      "t2 client_playback_cancelled",
    ]);

    script.askToSpeak("t3", "Bye.");
    await pass(800);
    void script.conversation.discard(state().turns[2]?.id ?? "");
    await pass(300);
    expect(answers().slice(3)).toEqual(["t3 client_playback_cancelled"]);
    expect(state().turns).toHaveLength(2);
    expect(state().activity).toBe("listening");
  });
});

describe("ends", () => {
  const never = () => new Promise<never>(() => {});

  it("with the microphone closed, and lets the next one start, whatever hangs or fails", async () => {
    await start();
    await speak(500);
    script.hub.onSend = never;
    script.hub.onStop = never;
    vi.spyOn(script.device, "cleanup").mockRejectedValueOnce(new Error("busy"));
    void script.conversation.leave("screen_blur");
    await pass(50);
    expect(script.room.open).toBe(0);
    const next = script.conversation.start();
    expect(state()).toMatchObject({ activity: "starting", isActive: true });
    await pass(4000);
    expect(await next).toBe(true);
    expect(script.room.open).toBe(1);
    await speak(600);
    await pass(100);
    expect(heardMs()).toBe(600);
  });

  it("and starts, even if the loudspeaker never finishes a cue", async () => {
    script.device.playResumeListeningCue = never;
    script.device.playStopListeningCue = never;
    const starting = script.conversation.start();
    await pass(2500);
    expect(await starting).toBe(true);
    expect(state().activity).toBe("listening");
    void script.conversation.stop();
    await pass(2500);
    expect(state()).toMatchObject({ activity: "off" });
  });

  it.each<[string, () => unknown, string[]]>([
    ["it stays silent", () => pass(12_000), ["tells initial_silence_timeout"]],
    [
      "the microphone is taken away",
      () => script.room.interruptMicrophone(true),
      ["tells recording_interrupted"],
    ],
    [
      "it has gone on for 20 minutes",
      () => speak(2000).then(() => pass(1_200_000)),
      ["tells max_session_duration_reached"],
    ],
    ["the hub ends it", () => script.tell("stopped"), ["tells backend_stopped"]],
    ["the organization changes", () => script.changeSettings({ organizationId: 2 }), []],
    ["a language is missing", () => script.changeSettings({ sides: undefined }), []],
    ["the app goes to the background", () => script.hideApp(), []],
  ])("when %s", async (_case, happen, told) => {
    await start();
    await happen();
    await pass(1000);
    expect(state()).toMatchObject({ activity: "off" });
    expect(script.room.open).toBe(0);
    expect(script.events).toEqual([...(told.length > 0 ? ["stop cue"] : []), ...told]);
  });

  it("not for the silence in which the browser asked for the microphone once more", async () => {
    script.room.onOpen = () => new Promise((resolve) => clock.after(15_000, resolve));
    const starting = script.conversation.start();
    await pass(16_000);
    expect(await starting).toBe(true);
    await pass(8000);
    expect(state().activity).toBe("listening");
  });

  it("at once when the app goes to the background while the microphone opens", async () => {
    const sent = () => script.hub.sent.map(([method]) => method);
    script.room.onOpen = async () => script.hideApp();
    expect(await script.conversation.start()).toBe(false);
    await speak(1000);
    expect([script.room.open, state().activity]).toEqual([0, "off"]);
    script.hub.sent.length = 0;
    script.room.onOpen = async () => {};
    const starting = script.conversation.start();
    await speak(1000);
    expect([await starting, script.room.open, ...sent()]).toEqual([false, 0]);
  });

  it.each([
    ["without an organization", 10, () => script.changeSettings({ organizationId: undefined })],
    [
      "when the hub can't be reached in 10 s",
      10_000,
      () => {
        script.prepareHub = (hub) => {
          hub.onStart = never;
        };
      },
    ],
  ])("%s, with a reason", async (_case, ms, prepare) => {
    prepare();
    void script.conversation.start();
    await pass(ms - 5);
    await pass(1000);
    expect(state()).toMatchObject({ activity: "off" });
    expect(script.events.at(-1)).toBe("tells hub_connect_failed");
    expect(script.room.open).toBe(0);
  });

  it("when the hub closes one connection after the other at once", async () => {
    await start();
    for (let times = 0; times < 4; times += 1) {
      await pass(500);
      script.hub.lose();
      script.hub.comeBack();
    }
    await pass(1000);
    expect(script.events).toEqual(["stop cue", "tells hub_reconnect_failed"]);
  });

  it("not for silence while the hub understands a soft speaker", async () => {
    await start();
    script.recognize("It");
    await pass(15_000);
    expect(state().activity).toBe("listening");
  });

  it("with a reason when the hub is gone for good", async () => {
    await start();
    script.prepareHub = (hub) => {
      hub.onStart = () => Promise.reject(new Error("503"));
    };
    script.hub.close();
    await speak(3000);
    expect(state()).toMatchObject({ activity: "starting" });
    await pass(1500);
    expect(script.events).toEqual(["stop cue", "tells hub_reconnect_failed"]);
    expect([script.connections, script.room.open]).toEqual([4, 0]);
  });

  it("with one reason on a network that answers nothing", async () => {
    await start();
    await say(600);
    script.prepareHub = (hub) => {
      hub.onStart = never;
    };
    script.hub.lose();
    await pass(16_000);
    script.hub.close();
    await pass(15_000);
    expect(script.events).toEqual(["stop cue", "tells hub_reconnect_failed"]);
  });

  it("with a reason when the hub takes no sound", async () => {
    script.prepareHub = (hub) => {
      const { onSend } = hub;
      hub.onSend = async (method) => {
        if (method === "StreamAudioChunk") throw new Error("no");
        return onSend(method);
      };
    };
    await start();
    await speak(3000);
    expect(script.events).toEqual(["stop cue", "tells audio_stream_failed"]);
  });

  it("before it begins when the microphone is refused or the user has left", async () => {
    script.askForMicrophone = async () => false;
    expect(await script.conversation.start()).toBe(false);
    expect(state()).toMatchObject({ activity: "off" });
    let allow: (isAllowed: boolean) => void = () => {};
    script.askForMicrophone = () => new Promise((resolve) => (allow = resolve));
    const starting = script.conversation.start();
    await pass(10);
    await script.conversation.leave("screen_blur");
    allow(true);
    expect(await starting).toBe(false);
    await pass(1000);
    expect([script.connections, script.room.open, state().activity]).toEqual([0, 0, "off"]);
  });
});

it("keeps a typed text that can't be translated, and speaks it after a retry", async () => {
  script.translate = async () => undefined;
  await script.conversation.submitText(" Breathe in ", "driver");
  const [turn] = state().turns;
  expect(turn).toMatchObject({
    sourceText: "Breathe in",
    bubbleState: "failed",
    canTranslate: true,
  });
  script.translate = async () => "Andas in";
  void script.conversation.retryTranslation(turn?.id ?? "");
  await pass(2000);
  expect(state().turns).toMatchObject([{ translatedText: "Andas in", bubbleState: "finalized" }]);
  expect(script.events).toEqual(['says "Andas in"']);
  expect(script.log).toHaveLength(1);
});

it("limits the time for a search for phrases and for a translation", async () => {
  script.findVerified = () => new Promise(() => {});
  void script.conversation.submitText("Breathe in", "driver");
  await pass(6000);
  expect(bubbles()).toEqual(["driver: Breathe in <Breathe in>"]);
  script.translate = () => new Promise(() => {});
  void script.conversation.submitText("Breathe out", "driver");
  await pass(16_000);
  expect(state().turns[1]).toMatchObject({ bubbleState: "failed" });
});

it("offers no retry for a typed text between languages without machine translation", async () => {
  const { sides } = script.settings;
  const { capabilities } = language("so-SO");
  const somali = language("so-SO", {
    capabilities: { ...capabilities, machineTranslation: false },
  });
  if (sides) script.changeSettings({ sides: { ...sides, responder: describeSide(somali) } });
  await script.conversation.submitText("Breathe in", "driver");
  expect(state().turns).toMatchObject([{ bubbleState: "failed", canTranslate: false }]);
});

it("tells analytics how a conversation went", async () => {
  await start();
  script.finalize("t1", "Hello.");
  script.finalize("t2", "Good morning.", {
    translatedText: "God morgon.",
    translationMethod: "verified",
  });
  script.tell("listening");
  await pass(500);
  script.recognize("Jag", { languageCode: "sv-SE", speakerId: "Guest-2" });
  void script.conversation.stop();
  await pass(6000);
  const verification = { turnId: "t1", verificationStatus: "partial", verifiedSegmentCount: 1 };
  const totals = { turnCount: 2, verifiedTranslationsCount: 1, speakerCount: 2 };
  expect(script.analytics.splice(0)).toMatchObject([
    ["LIVE_TRANSLATE_HANDS_FREE_STARTED", { autoplayEnabled: true }],
    ["LIVE_TRANSLATE_TRANSLATION_MADE", { amountOfCharacters: 6, translationMethod: "machine" }],
    ["LIVE_TRANSLATE_TRANSLATION_MADE", { amountOfCharacters: 13, translationMethod: "verified" }],
    ["LIVE_TRANSLATE_HANDS_FREE_VERIFICATION", { ...verification, translationMethod: "verified" }],
    ["LIVE_TRANSLATE_HANDS_FREE_ENDED", { ...totals, endedBy: "stopButton" }],
  ]);

  script.askForMicrophone = async () => false;
  await script.conversation.start();
  expect(script.analytics).toMatchObject([
    ["LIVE_TRANSLATE_HANDS_FREE_STARTED", {}],
    ["LIVE_TRANSLATE_HANDS_FREE_ENDED", { endedBy: "error" }],
  ]);
});

it("changes the automatic playback of a running conversation only when the hub agrees", async () => {
  expect(await script.setAutoplay(false)).toBeNull();
  await start();
  script.askToSpeak("t1", "Hello.");
  await pass(300);
  expect(await script.setAutoplay(false)).toBe(true);
  expect(script.sent("SetAutoplayEnabled")).toMatchObject([
    { autoplayEnabled: false, clientSequence: 1 },
  ]);
  await pass(300);
  script.finalize("t2", "And you?");
  expect(state().activity).toBe("listening");
  script.hub.onSend = async () => false;
  expect(await script.setAutoplay(true)).toBe(false);
  script.finalize("t3", "Well?");
  expect(state().activity).toBe("listening");
});

it("speaks a translation whose request was lost with the connection", async () => {
  await start();
  await say(400);
  script.finalize("t1", "Breathe in.");
  script.hub.lose();
  await pass(3000);
  expect(script.events).toEqual(['says "<Breathe in.>"', "start cue"]);
});

it("unmutes the microphone after a replay, even if the hub is slow to open a stream", async () => {
  await typeHello();
  await start();
  const { onSend } = script.hub;
  script.hub.onSend = () => new Promise(() => {});
  void script.conversation.replay(state().turns[0]?.id ?? "");
  await pass(5000);
  expect(state().activity).toBe("listening");
  await speak(400);
  script.hub.onSend = onSend;
  await pass(14_000);
  expect(heardMs()).toBe(400);
});

it("speaks a bubble that is pressed right after the stop button", async () => {
  await typeHello();
  await start();
  await speak(1000);
  void script.conversation.stop();
  await pass(100);
  void script.conversation.replay(state().turns[0]?.id ?? "");
  await pass(6000);
  expect(script.events).toEqual(["stop cue", 'says "<Hello>"']);
});

it("doesn't speak a translation with the next one if it was stopped before its first sound", async () => {
  await start();
  script.askToSpeak("t1", "Take ten.");
  await pass(600);
  void script.conversation.replay(state().turns[0]?.id ?? "");
  await pass(300);
  script.askToSpeak("t2", "Take one.");
  await pass(3000);
  expect(script.events).toEqual(['says "<Take one.>"', "start cue"]);
});

it("discards the pressed bubble, not the sentence in progress whose language isn't known yet", async () => {
  await start();
  script.finalize("t1", "Take ten.");
  script.tell("listening");
  await pass(500);
  await speak(200);
  script.recognize("And", { languageCode: null });
  expect(bubbles()).toEqual(["driver: Take ten. <Take ten.>"]);
  void script.conversation.discard(state().turns[0]?.id ?? "");
  await pass(500);
  expect(bubbles()).toEqual([]);
});

it("discards the sentence in progress to its end, without a notice", async () => {
  await start();
  await speak(600);
  script.recognize("Never take");
  void script.conversation.discard(state().turns[0]?.id ?? "");
  await speak(900);
  script.recognize("these");
  await pass(3000);
  expect([state().hasMissedAnswer, ...bubbles()]).toEqual([false]);
  await speak(400);
  script.recognize("Always");
  expect([heardMs(), ...bubbles()]).toEqual([400, "driver: Always <Always>"]);
});

it("speaks the verified phrase also for a turn that joins a bubble just before it is spoken", async () => {
  script.changeSettings({ checksPhrases: true });
  script.findVerified = async (text) => {
    await new Promise<void>((go) => void clock.after(300, go));
    return text === "Sit down." ? "Sitt ner." : undefined;
  };
  await start();
  script.askToSpeak("t1", "Hello, you.", { translatedText: "Hej, du." });
  await pass(200);
  script.finalize("t2", "Please, Sit down.", { translatedText: "Snälla, sitt." });
  await pass(2500);
  expect(script.events[0]).toBe('says "Hej, du. Snälla, Sitt ner."');
});

it("speaks and logs the hub's translation when the search for phrases hangs", async () => {
  script.changeSettings({ checksPhrases: true });
  script.findVerified = () => new Promise(() => {});
  await start();
  script.askToSpeak("t1", "Hello, you.", { translatedText: "Hej, du." });
  await pass(7000);
  expect(script.events).toEqual(['says "Hej, du."', "start cue"]);
  expect(script.log).toMatchObject([{ targetText: "Hej, du." }]);
});

it("logs nothing for the next user, however late a text comes or is checked", async () => {
  script.changeSettings({ checksPhrases: true });
  script.findVerified = () => new Promise(() => {});
  await start();
  await speak(400);
  script.finalize("t1", "Hello, you.");
  await speak(400);
  void script.conversation.stop();
  close();
  script.user = "Ann";
  await pass(100);
  script.finalize("t2", "Bye.");
  await pass(6000);
  expect(script.log).toEqual([]);
});

it("never shows or speaks a translation for a sentence that has none", async () => {
  await start();
  script.finalize("t1", "Take the pills,");
  script.finalize("t2", "but not with alcohol.", { translatedText: "" });
  script.requestPlayback("t1");
  await pass(3000);
  expect(state().turns).toMatchObject([
    { sourceText: "Take the pills,", translatedText: "<Take the pills,>", canReplay: true },
    { sourceText: "but not with alcohol.", bubbleState: "failed", canTranslate: true },
  ]);
  expect(script.events).toEqual(['says "<Take the pills,>"', "start cue"]);

  // The hub withdraws the translation of one part.
  script.finalize("t3", "Sit down.");
  script.finalize("t4", "Not there.");
  script.finalize("t4", "Not there.", { translatedText: "" });
  expect(state().turns[2]).toMatchObject({ translatedText: "", canReplay: false });
});

it("speaks a whole bubble, even if the hub's sound has only its last turn", async () => {
  await start();
  script.finalize("t1", "Take the pills,");
  script.finalize("t2", "but not now.");
  script.requestPlayback("t2", { audioBase64: btoa("but not now") });
  await pass(1000);
  expect(script.events).toEqual(['says "<Take the pills,> <but not now.>"']);
});

it.each([
  ["prepared", 550, ['says "<Take one.>"']],
  ["spoken", 900, ['says "<Take ten.>"', 'says "<Take one.>"']],
])("speaks a correction that comes while the translation is being %s", async (_case, ms, heard) => {
  await start();
  script.askToSpeak("t1", "Take ten.");
  await pass(ms);
  script.finalize("t1", "Take one.");
  await pass(2500);
  expect(script.events).toEqual([...heard, "start cue"]);
  expect(script.sent("HandsFreePlaybackCompleted")).toHaveLength(1);
  expect(script.sent("HandsFreePlaybackFailed")).toEqual([]);
});

it("speaks a correction whose check ends only after the wrong words were spoken", async () => {
  script.changeSettings({ checksPhrases: true });
  script.findVerified = () => new Promise((go) => void clock.after(300, () => go(undefined)));
  await start();
  script.askToSpeak("t1", "Take ten, please.");
  await pass(1200);
  script.finalize("t1", "Take one, please.");
  await pass(3000);
  const heard = ["ten", "one"].map((amount) => `says "<Take ${amount}, please.>"`);
  expect(script.events).toEqual([...heard, "start cue"]);
});

it("doesn't count the time of a replay as silence", async () => {
  await typeHello();
  await start();
  await pass(9000);
  void script.conversation.replay(state().turns[0]?.id ?? "");
  await pass(5000);
  expect(state().activity).toBe("listening");
});

it("speaks a text typed before the start only after the sentence in progress", async () => {
  let translate = (_text: string) => {};
  script.translate = () => new Promise((resolve) => (translate = resolve));
  void script.conversation.submitText("Breathe in", "driver");
  await start();
  await speak(400);
  script.recognize("Me duele");
  translate("Andas in");
  await say(400);
  expect(heardMs()).toBe(800);
  script.finalize("t1", "Me duele aquí.", { translatedText: "" });
  await pass(2000);
  expect(script.events).toEqual(['says "Andas in"', "start cue"]);
});

it("stops a replay from during the start before it opens the microphone", async () => {
  await typeHello();
  let allow: (isAllowed: boolean) => void = () => {};
  script.askForMicrophone = () => new Promise((resolve) => (allow = resolve));
  void script.conversation.start();
  await pass(10);
  void script.conversation.replay(state().turns[0]?.id ?? "");
  await pass(300);
  allow(true);
  await pass(500);
  expect(state()).toMatchObject({ activity: "listening", playback: undefined });
});

it("tells the hub that autoplay was switched off while it connected", async () => {
  let answer: (reply: null) => void = () => {};
  script.prepareHub = (hub) => {
    const { onSend } = hub;
    hub.onSend = (method) =>
      method === "StartSession"
        ? new Promise((resolve) => (answer = resolve)).then(() => onSend(method))
        : onSend(method);
  };
  await start();
  await script.setAutoplay(false);
  answer(null);
  await pass(100);
  expect(script.sent("SetAutoplayEnabled")).toMatchObject([{ autoplayEnabled: false }]);
});

it("goes on listening when the hub corrects a turn that was already spoken", async () => {
  await start();
  script.askToSpeak("t1", "Hello.");
  await pass(2000);
  script.finalize("t1", "Hello!");
  expect(state().activity).toBe("listening");
  expect(bubbles()).toEqual(["driver: Hello! <Hello!>"]);
});
