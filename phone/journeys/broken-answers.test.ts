/*
 * Each journey has the server break off one response and then checks that the user still gets the
 * whole result. The failures are queued through control before the app asks, and a sound counts as
 * complete by its duration.
 */
import { beforeEach, expect, test } from "@jest/globals";
import { answer, control, press, see, waitFor } from "../app";
import { signIn } from "../signIn";
import { microphone } from "../sound/microphone";
import { heardSounds, speak } from "../sound/room";

const sentence = "Please hold on to the rail.";
const translation = "Agárrese a la barandilla.";

// Runs after the beforeEach of app.ts, which is registered first by the import, so its
// control.reset() comes before these texts and utterances.
beforeEach(async () => {
  microphone.permission = "Granted";
  await control.texts([{ text: sentence, target: "es", translatedText: translation }]);
  // The recording may be transcribed twice.
  await control.utterances(Array(2).fill({ text: sentence, languageCode: "en-US" }));
});

/**
 * Speaks only once a recorder exists, because the press alone doesn't mean that the microphone is
 * open yet.
 */
async function sayIt(): Promise<void> {
  await press("Live translate");
  await press(/^Tap the microphone to speak: English/);
  await waitFor(() => expect(microphone.recorder).toBeDefined());
  await speak(sentence);
}

/** Waits until the last sound has this duration, whatever played before it. */
const hearAtLast = (ms: number) =>
  waitFor(() => expect(Math.abs((heardSounds.at(-1)?.ms ?? 0) - ms)).toBeLessThan(50));

test("an incomplete transcription is never translated", async () => {
  // Without the hub the whole recording is transcribed at once.
  await control.next({ path: "/hubs/live-transcription/negotiate", status: 503, times: 99 });
  // The first attempt gets a broken response and so leads to the dialog; the one after "Try again"
  // is answered in full.
  await control.next({ path: "/api/live-translation/speech-to-text", cutAfter: 10 });
  await signIn();
  await sayIt();
  await answer("Try again");
  await see(sentence);
  await see(translation);
});

test("an incomplete recording of a phrase is fetched again", async () => {
  await control.next({ path: "/files/sounds/*", cutAfter: 2000 });
  await signIn();
  await press("Phrases");
  await press(/^Body/);
  await press(/Do you have pain in your back/);
  await press("Play");
  // Passes from 751 to 849 ms, so a shorter piece that played first is passed over until the whole
  // recording is the last sound.
  await hearAtLast(800);
});

test("incomplete speech is played again, to its end", async () => {
  await control.next({ path: "/api/live-translation/text-to-speech-stream", cutAfter: 9000 });
  await signIn();
  await sayIt();
  await see(translation);
  // The expected duration is 60 ms for each character: 25 characters make 1500 ms.
  await hearAtLast(translation.length * 60);
});
