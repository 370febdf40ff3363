/*
 * Makes the sound for a text and stores sounds by ID. A request is answered from the cache, else
 * by joining work already under way for the same text and culture, else by the voice, with a tone
 * where no voice gives a usable sound. With tonesOnly the voice is never asked.
 */
import type { Speech } from "../contracts";
import { SoundStore } from "./soundStore";
import { tone, toneLength } from "./tone";
import { Voice } from "./voice";
import { frameBytes, isLoud, samplesOf } from "./wav";

const megabyte = 1024 * 1024;

export function createSpeech({ tonesOnly }: { tonesOnly: boolean }): Speech {
  const voice = new Voice();
  const spoken = new SoundStore(64 * megabyte);
  const files = new SoundStore(32 * megabyte);
  // Texts being spoken now, so that simultaneous requests for the same one share a single run.
  const inWork = new Map<string, Promise<Buffer>>();

  async function say(text: string, culture: string): Promise<Buffer> {
    const wav = await voice.speak(text, culture);
    // A text without words, such as "…", gives an empty file, which players never finish.
    return wav && samplesOf(wav).length > 0 ? wav : tone(text, toneLength(text));
  }

  return {
    speak(text, culture) {
      if (tonesOnly || text.trim() === "") return Promise.resolve(tone(text, toneLength(text)));
      const key = `${culture.toLowerCase()} ${text}`;
      const known = spoken.get(key);
      if (known) return Promise.resolve(known);
      let work = inWork.get(key);
      if (!work) {
        work = say(text, culture)
          .then((wav) => {
            // Stored before the entry in inWork is removed, so no request in between starts the
            // work again. A failure isn't stored, and the next request tries afresh.
            spoken.set(key, wav);
            return wav;
          })
          .finally(() => inWork.delete(key));
        inWork.set(key, work);
      }
      return work;
    },
    tone,
    keep: (audioId, wav) => files.set(audioId, wav),
    kept: (audioId) => files.get(audioId),
    isSilent(wav) {
      const samples = samplesOf(wav);
      // One loud frame is enough. Without samples the loop doesn't run, and the sound counts as
      // silent.
      for (let at = 0; at < samples.length; at += frameBytes) {
        if (isLoud(samples.subarray(at, at + frameBytes))) return false;
      }
      return true;
    },
  };
}
