import { expect, test } from "@jest/globals";
import { control, leaveApp, press, returnToApp, see, waitFor } from "../app";
import { isIos } from "../machine/phone";
import { soundSession } from "../native/AudioAPIModule";
import { dialogs } from "../native/dialogs";
import { microphone, plugInHeadset } from "../sound/microphone";
import { outputDevice } from "../sound/OutputDevice";
import { heardSounds } from "../sound/room";
import {
  hear,
  openMicrophone,
  openPhrase,
  pause,
  say,
  sentence,
  translation,
  translationMs,
} from "../soundJourneys";

test("a sentence is recognized, translated and spoken, and can be replayed", async () => {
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
  // The replay uses the kept speech.
  expect(await countAsked()).toBe(asked);
});

test("leaving the app during speech ends it for good, without an error message", async () => {
  await openMicrophone();
  await say(sentence);
  await see(translation);
  await waitFor(() => expect(outputDevice.running.size).toBe(1));
  await pause(400);
  leaveApp();
  // iOS lets an app run for a few more seconds.
  await pause(3000);
  returnToApp();
  await pause(3000);
  expect(dialogs).toEqual([]);
  expect(heardSounds.filter(({ ms }) => ms > translationMs - 100)).toEqual([]);
});

test("a phone call leaves the recognized text in the field, without translating it", async () => {
  await openMicrophone();
  void say(sentence);
  await see(/Please hold/);
  soundSession.ring();
  await waitFor(() => expect(microphone.recorder).toBeUndefined());
  await see(/Something else took the microphone/);
  // The counter shows that the field isn't empty.
  await see(/^[1-9]\d*\/500$/);
  expect(heardSounds.filter(({ ms }) => ms > 500)).toEqual([]);
});

if (!isIos)
  test("after an alarm, a speaker's pause isn't taken for a phone call", async () => {
    await openPhrase();
    await waitFor(() => expect(outputDevice.running.size).toBe(1));
    soundSession.interrupt();
    microphone.isGated = true;
    await press("Live translate");
    await press(/^Tap the microphone to speak: English/);
    await waitFor(() => expect(microphone.recorder).toBeDefined());
    await pause(2500);
    expect(microphone.recorder).toBeDefined();
    await say(sentence);
    await see(translation);
  });

test("a sentence during which a headset was connected is left in the field", async () => {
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
  test("the start cue waits until a wireless headset is ready", async () => {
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
