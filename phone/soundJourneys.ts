// What the journeys share that listen to the phone and speak to it.
import { beforeEach, expect } from "@jest/globals";
import { control, press, waitFor } from "./app";
import { signIn } from "./signIn";
import { microphone } from "./sound/microphone";
import { outputDevice } from "./sound/OutputDevice";
import { type HeardSound, heardSounds, speak } from "./sound/room";

export const sentence = "Please hold on to the rail.";
export const translation = "Agárrese a la barandilla.";
/** The server's voice, while a journey steers it. */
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

/** Waits until a sound of this length has been heard to its end, after the one that was waited for last. */
export const hear = (ms: number): Promise<HeardSound> =>
  waitFor(() => {
    const place = heardSounds.findIndex((sound, at) => at >= heard && Math.abs(sound.ms - ms) < 50);
    if (place < 0) throw new Error(`No ${ms} ms in ${JSON.stringify(heardSounds.slice(heard))}`);
    heard = place + 1;
    return heardSounds[place]!;
  });

export const pause = (ms: number) => new Promise((resolve) => machine.setTimeout(resolve, ms));

/** Until then the server takes every sound for noise, the phone's own cues among them. */
export async function say(text: string): Promise<void> {
  await control.utterances([{ text, languageCode: "en-US" }]);
  await speak(text);
}

/** Completes once the cue has said so. */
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
