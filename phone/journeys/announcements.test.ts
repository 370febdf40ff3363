import { expect, test } from "@jest/globals";
import { control, press, see, startApp, type, waitFor } from "../app";
import { announcements } from "../native/reactNative";
import { soundSession } from "../native/AudioAPIModule";
import { signIn } from "../signIn";
import { microphone } from "../sound/microphone";
import { speak } from "../sound/room";

/**
 * Accepts a text anywhere in the list, but only with isOverheard false: an announcement made into
 * an open microphone doesn't count as heard.
 */
const hear = (text: RegExp) =>
  waitFor(() =>
    expect(announcements).toContainEqual({ text: expect.stringMatching(text), isOverheard: false }),
  );

test("a screen reader reads a refused sign-in", async () => {
  await startApp();
  await press("Sign in");
  await type(/email/i, "bo@clinic.example");
  await press("Continue");
  await type(/password/i, "wrong");
  await press("Sign in");
  await hear(/password/i);
});

test("a screen reader reads the number of search results", async () => {
  await signIn();
  await press("Library");
  await press(/Spanish/);
  await type("Search languages", "Germ");
  // The first digit must be 1 to 9, so "Results: 0" keeps the wait going.
  await hear(/^Results: [1-9]/);
});

test("a screen reader reads why a recording ended, and nothing while the microphone is open", async () => {
  microphone.permission = "Granted";
  await control.utterances([{ text: "Please hold on to the rail.", languageCode: "en-US" }]);
  await signIn();
  await press("Live translate");
  await press(/^Tap the microphone to speak: English/);
  await see("Speak now");
  // Not awaited, so that the ring below can come as soon as the text shows, without waiting for
  // the speech to finish.
  void speak("Please hold on to the rail.");
  await see(/Please hold/);
  soundSession.ring();
  await hear(/^Something else took the microphone/);
  expect(announcements.filter(({ isOverheard }) => isOverheard)).toEqual([]);
});
