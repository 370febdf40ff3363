import { beforeEach, expect, test } from "@jest/globals";
import { answer, control, press, see, waitFor } from "../app";
import { signIn } from "../signIn";
import { microphone } from "../sound/microphone";
import { heardSounds, speak } from "../sound/room";

const sentence = "Please hold on to the rail.";
const translation = "Agárrese a la barandilla.";

beforeEach(async () => {
  microphone.permission = "Granted";
  await control.texts([{ text: sentence, target: "es", translatedText: translation }]);
  // The recording may be asked about twice.
  await control.utterances(Array(2).fill({ text: sentence, languageCode: "en-US" }));
});

async function sayIt(): Promise<void> {
  await press("Live translate");
  await press(/^Tap the microphone to speak: English/);
  await waitFor(() => expect(microphone.recorder).toBeDefined());
  await speak(sentence);
}

/** The last sound is whole, whatever was heard of it before. */
const hearAtLast = (ms: number) =>
  waitFor(() => expect(Math.abs((heardSounds.at(-1)?.ms ?? 0) - ms)).toBeLessThan(50));

test("half a sentence is never translated", async () => {
  // So that the whole recording is written down at once.
  await control.next({ path: "/hubs/live-transcription/negotiate", status: 503, times: 99 });
  await control.next({ path: "/api/live-translation/speech-to-text", cutAfter: 10 });
  await signIn();
  await sayIt();
  await answer("Try again");
  await see(sentence);
  await see(translation);
});

test("half a recording is none", async () => {
  await control.next({ path: "/files/sounds/*", cutAfter: 2000 });
  await signIn();
  await press("Phrases");
  await press(/^Body/);
  await press(/Do you have pain in your back/);
  await press("Play");
  await hearAtLast(800);
});

test("half a speech is spoken again, to its end", async () => {
  await control.next({ path: "/api/live-translation/text-to-speech-stream", cutAfter: 9000 });
  await signIn();
  await sayIt();
  await see(translation);
  await hearAtLast(translation.length * 60);
});
