import { beforeEach, expect, test } from "@jest/globals";
import { isLoud } from "../../server/speech/wav";
import { answer, control, leaveApp, press, returnToApp, see, seeSign, waitFor } from "../app";
import { isIos } from "../machine/phone";
import { soundSession } from "../native/AudioAPIModule";
import { dialogs } from "../native/dialogs";
import { signIn } from "../signIn";
import { decode } from "../sound/decode";
import { microphone, plugInHeadset } from "../sound/microphone";
import { outputDevice } from "../sound/OutputDevice";
import {
  describeSound,
  type HeardSound,
  heardSounds,
  hearInRoom,
  indexAt,
  now,
  ROOM_RATE,
  speak,
} from "../sound/room";

const sentence = "Please hold on to the rail.";
const translation = "Agárrese a la barandilla.";
/** The server's voice, while a journey steers it. */
const translationMs = translation.length * 60;
const listeningCueMs = 180;

let heard = 0;

beforeEach(async () => {
  heard = 0;
  outputDevice.isExclusive = true;
  microphone.permission = "Granted";
  await control.texts([{ text: sentence, target: "es", translatedText: translation }]);
  await control.utterances([]);
  await signIn();
});

/** Waits until a sound of this length has been heard to its end, after the one that was waited for last. */
const hear = (ms: number): Promise<HeardSound> =>
  waitFor(() => {
    const place = heardSounds.findIndex((sound, at) => at >= heard && Math.abs(sound.ms - ms) < 50);
    if (place < 0) throw new Error(`No ${ms} ms in ${JSON.stringify(heardSounds.slice(heard))}`);
    heard = place + 1;
    return heardSounds[place]!;
  });

const pause = (ms: number) => new Promise((resolve) => machine.setTimeout(resolve, ms));

/** Until then the server takes every sound for noise, the phone's own cues among them. */
async function say(text: string): Promise<void> {
  await control.utterances([{ text, languageCode: "en-US" }]);
  await speak(text);
}

/** Completes once the cue has said so. */
async function openMicrophone(): Promise<void> {
  await press("Live translate");
  await press(/^Tap the microphone to speak: English/);
  await waitFor(() => expect(heardSounds).toHaveLength(1));
  await pause(300);
}

async function openPhrase(): Promise<void> {
  await press("Phrases");
  await press(/^Body/);
  await press(/Do you have pain in your back/);
}

/** As it sounds where nothing goes wrong. */
async function findRecording(): Promise<HeardSound> {
  const requests = await control.requests("GET");
  const request = requests.findLast(({ path }) => path.includes("/files/sounds/"));
  const file = await machine.fetch(`${control.origin}${request?.path}`);
  const sound = decode(Buffer.from(await file.arrayBuffer()), ROOM_RATE);
  return describeSound(sound.getChannelData(0), ROOM_RATE)!;
}

test("a phrase is heard, and can be heard again when a headset breaks it off", async () => {
  await openPhrase();
  const byItself = await hear(800);
  expect(byItself.pitch).toBeCloseTo((await findRecording()).pitch, -1);
  await press("Play");
  await pause(300);
  outputDevice.changeRoute();
  // The button offers it again once it is clear that nothing more comes.
  await press("Play");
  await hear(800);
});

test("a sentence is written down and spoken in the other language, and again", async () => {
  await openMicrophone();
  await say(sentence);
  await see(sentence);
  await see(translation);
  await hear(translationMs);
  const countAsked = async () =>
    (await control.requests("POST", "/api/live-translation/text-to-speech-stream")).length;
  const asked = await countAsked();
  await press(/^Play/);
  await hear(translationMs);
  // From the sound that was kept.
  expect(await countAsked()).toBe(asked);
});

test("at another speed a phrase is heard to its end", async () => {
  const { store } = require("../../src/core/store") as typeof import("../../src/core/store");
  const { setSoundPlaySpeed } =
    require("../../src/state/settingsSection") as typeof import("../../src/state/settingsSection");
  store.dispatch(setSoundPlaySpeed(0.5));
  await openPhrase();
  const { ms } = await hear(1600);
  expect(ms).toBeGreaterThan(1585);
});

test("on a slow line a voice pauses now and then, not after each quarter of a second", async () => {
  const { loudspeaker } =
    require("../../src/platform/loudspeaker") as typeof import("../../src/platform/loudspeaker");
  const { voice } =
    require("../../src/platform/voice/voice") as typeof import("../../src/platform/voice/voice");
  const begin = indexAt(now());
  const stream = await loudspeaker.open(ROOM_RATE, 1, voice.take());
  for (let piece = 0; piece < 9; piece += 1) {
    stream.write(Float32Array.from({ length: ROOM_RATE / 4 }, (_, at) => 0.5 * Math.sin(at / 5)));
    await pause(320);
  }
  await stream.finish();
  // So many milliseconds in a row without a sound.
  const pauses = [...hearInRoom(begin)]
    .map((sample) => (Math.abs(sample) > 0.01 ? "s" : "-"))
    .join("")
    .match(new RegExp(`(?<=s)-{${indexAt(40)},}(?=s)`, "g"));
  expect(pauses?.length).toBeLessThan(7);
});

test("who leaves while the phone speaks hears none of it again, and no complaint", async () => {
  await openMicrophone();
  await say(sentence);
  await see(translation);
  await waitFor(() => expect(outputDevice.running.size).toBe(1));
  await pause(400);
  leaveApp();
  // An iPhone gives an app a few more seconds.
  await pause(3000);
  returnToApp();
  await pause(3000);
  expect(dialogs).toEqual([]);
  expect(heardSounds.filter(({ ms }) => ms > translationMs - 100)).toEqual([]);
});

test("a call leaves what was said until then to be read, and speaks nothing of it", async () => {
  await openMicrophone();
  void say(sentence);
  await see(/Please hold/);
  soundSession.ring();
  await waitFor(() => expect(microphone.recorder).toBeUndefined());
  await see(/Something else took the microphone/);
  // So many letters stand in the field.
  await see(/^[1-9]\d*\/500$/);
  expect(heardSounds.filter(({ ms }) => ms > 500)).toEqual([]);
});

const startings: [string, () => Promise<void>][] = [
  ["a sentence", () => press(/^Tap the microphone to speak: English/)],
  [
    "a conversation",
    async () => {
      await press("Hands-free");
      await press("Start hands-free conversation");
      await answer("Got it");
    },
  ],
];
test.each(startings)(
  "%s begins behind the question for the microphone, but not in an app that was left",
  async (_what, begin) => {
    microphone.permission = "Undetermined";
    await press("Live translate");
    await begin();
    await waitFor(() => expect(microphone.recorder).toBeDefined());
    leaveApp();
    await waitFor(() => expect(microphone.recorder).toBeUndefined());
  },
);

test("nobody is heard in an app that was put aside just before the microphone opens", async () => {
  await press("Live translate");
  // As soon as the press has made the app ask for it. The press itself ends by the app's timers, which then rest.
  const leaving = new Promise<void>((resolve) => {
    const get = () => (leaveApp(), resolve(), "Granted");
    Object.defineProperty(microphone, "permission", { get, configurable: true });
  });
  void press(/^Tap the microphone to speak: English/);
  await leaving;
  for (let turn = 0; turn < 10; turn++) {
    await pause(100);
    expect(microphone.recorder).toBeUndefined();
  }
});

test("a call ends what the phone says", async () => {
  await openPhrase();
  await waitFor(() => expect(outputDevice.running.size).toBe(1));
  await pause(300);
  soundSession.interrupt();
  await press("Play");
  await hear(800);
  expect(heardSounds.map(({ ms }) => ms < 700)).toEqual([true, false]);
});

test("who leaves the app leaves the sound to others, and lets the phone sleep", async () => {
  await openPhrase();
  await hear(800);
  leaveApp();
  await pause(100);
  const { focus, isActive } = soundSession;
  expect({ focus, isActive, running: outputDevice.running.size }).toEqual({
    focus: undefined,
    isActive: false,
    running: 0,
  });
  // A headset would wake what only sleeps.
  outputDevice.changeRoute();
  expect(outputDevice.running.size).toBe(0);
  returnToApp();
  await press("Play");
  await hear(800);
});

test("a sentence in which a headset was plugged in is left to be read", async () => {
  await openMicrophone();
  const saying = say(sentence);
  await pause(500);
  plugInHeadset(16_000);
  await saying;
  await see(/Something else took the microphone/);
  await pause(1000);
  expect(heardSounds.filter(({ ms }) => ms > 500)).toEqual([]);
});

if (isIos)
  test("nobody is asked to speak before a wireless headset is ready", async () => {
    microphone.isWireless = true;
    await press("Live translate");
    await press(/^Tap the microphone to speak: English/);
    await waitFor(() => expect(microphone.deafUntil).toBeGreaterThan(0));
    expect(heardSounds).toEqual([]);
    await waitFor(() => expect(heardSounds).toHaveLength(1));
    await pause(300);
    await say(sentence);
    await see(translation);
    await hear(translationMs);
  });

test("a call ends a conversation, which says why", async () => {
  await press("Live translate");
  await press("Hands-free");
  await press("Start hands-free conversation");
  await answer("Got it");
  await hear(listeningCueMs);
  soundSession.ring();
  await waitFor(() =>
    expect(dialogs.at(-1)?.message).toMatch(/needs the microphone, such as a call/),
  );
  await waitFor(() => expect(microphone.recorder).toBeUndefined());
});

if (!isIos)
  test("an alarm ends no conversation, and whoever speaks beside it is heard", async () => {
    await press("Live translate");
    await press("Hands-free");
    await press("Start hands-free conversation");
    await answer("Got it");
    await hear(listeningCueMs);
    await seeSign("Speak now");
    soundSession.interrupt();
    await say(sentence);
    await see(translation);
    await hear(translationMs);
    await seeSign("Speak now");
    await say(sentence);
    await seeSign(/^Play: .*Spanish/);
    soundSession.interrupt();
    await see(/try again/i);
    await seeSign("Speak now");
  });

test("a conversation hears people and not itself, and leaves the sound to others", async () => {
  await openPhrase();
  await hear(800);
  await press("Live translate");
  await press("Hands-free");
  await press("Start hands-free conversation");
  await answer("Got it");
  await hear(listeningCueMs);
  await pause(1000);
  const sent = (await control.hubMessages("hands-free")).flatMap(({ message }) => {
    const { item } = message as { item?: string };
    return item ? [Buffer.from(item, "base64")] : [];
  });
  expect(sent.length).toBeGreaterThan(0);
  expect(sent.filter(isLoud).length).toBe(0);

  await say(sentence);
  await see(translation);
  await hear(translationMs);
  await hear(listeningCueMs);
  await press("Done");
  await waitFor(() => expect(soundSession).toMatchObject({ focus: undefined, isActive: false }));

  await press("Phrases");
  await press("Play");
  await hear(800);
});
