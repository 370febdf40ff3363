// Shared by the journeys with sound.
import { beforeEach, expect } from "@jest/globals";
import { control, press, waitFor } from "./app";
import { signIn } from "./signIn";
import { microphone } from "./sound/microphone";
import { outputDevice } from "./sound/OutputDevice";
import { type HeardSound, heardSounds, speak } from "./sound/room";

export const sentence = "Please hold on to the rail.";
export const translation = "Agárrese a la barandilla.";
/** The duration of the server's speech for it, in tests. */
export const translationMs = translation.length * 60;
export const listeningCueMs = 180;

let heard = 0;

beforeEach(async () => {
  heard = 0;
  outputDevice.isExclusive = true;
  microphone.permission = "Granted";
  await control.texts([{ text: sentence, target: "es", translatedText: translation }]);
  await control.utterances([]);
  await signIn();
});

/** Waits until a sound of this duration has ended, after the one of the last call. */
export const hear = (ms: number): Promise<HeardSound> =>
  waitFor(() => {
    const place = heardSounds.findIndex((sound, at) => at >= heard && Math.abs(sound.ms - ms) < 50);
    if (place < 0) throw new Error(`No ${ms} ms in ${JSON.stringify(heardSounds.slice(heard))}`);
    heard = place + 1;
    return heardSounds[place]!;
  });

export const pause = (ms: number) => new Promise((resolve) => machine.setTimeout(resolve, ms));

/** Only from now on does the server recognize speech. Before, it ignored all sound, such as the phone's own cues. */
export async function say(text: string): Promise<void> {
  await control.utterances([{ text, languageCode: "en-US" }]);
  await speak(text);
}

/** Resolves once the start cue has ended. */
export async function openMicrophone(): Promise<void> {
  await press("Live translate");
  await press(/^Tap the microphone to speak: English/);
  await waitFor(() => expect(heardSounds).toHaveLength(1));
  await pause(300);
}

export async function openPhrase(): Promise<void> {
  await press("Phrases");
  await press(/^Body/);
  await press(/Do you have pain in your back/);
}
