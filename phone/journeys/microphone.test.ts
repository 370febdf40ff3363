import { expect, test } from "@jest/globals";
import { isLoud, isTone } from "../../server/speech/wav";
import { answer, control, leaveApp, press, see, seeSign, waitFor } from "../app";
import { isIos } from "../machine/phone";
import { soundSession } from "../native/AudioAPIModule";
import { dialogs } from "../native/dialogs";
import { microphone } from "../sound/microphone";
import {
  hear,
  listeningCueMs,
  openPhrase,
  pause,
  say,
  sentence,
  translation,
  translationMs,
} from "../soundJourneys";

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
  "%s starts after the permission question, but not in an app that was left",
  async (_what, begin) => {
    microphone.permission = "Undetermined";
    await press("Live translate");
    await begin();
    await waitFor(() => expect(microphone.recorder).toBeDefined());
    leaveApp();
    await waitFor(() => expect(microphone.recorder).toBeUndefined());
  },
);

test("the microphone stays closed in an app that went to the background just before it opens", async () => {
  await press("Live translate");
  // Leaves as soon as the app asks for the permission. The press itself waits for the app's timers, which then pause.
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

test("the settings are offered once the system won't ask for the permission again", async () => {
  microphone.permission = "Undetermined";
  microphone.answer = "Denied";
  await press("Live translate");
  const refuse = async () => {
    await press(/^Tap the microphone to speak: English/);
    await pause(500);
  };
  await refuse();
  if (!isIos) {
    expect(dialogs).toHaveLength(0);
    await refuse();
  }
  expect(dialogs.at(-1)?.message).toMatch(/settings/i);
});

test("a phone call ends a conversation, which says why", async () => {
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
  test("an alarm doesn't end a conversation, and a speaker is heard during it", async () => {
    await press("Live translate");
    await press("Hands-free");
    await press("Start hands-free conversation");
    await answer("Got it");
    await hear(listeningCueMs);
    await seeSign("hands-free-listening");
    soundSession.interrupt();
    await say(sentence);
    await see(translation);
    await hear(translationMs);
    await seeSign("hands-free-listening");
    await say(sentence);
    await seeSign("play-button-playingAudio");
    soundSession.interrupt();
    await see(/try again/i);
    await seeSign("hands-free-listening");
  });

test("a conversation hears its speakers but not itself, and releases the audio session at its end", async () => {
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
  // But for its cue, which changes its tone once.
  expect(sent.filter((frame) => isLoud(frame) && !isTone(frame)).length).toBeLessThan(3);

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
