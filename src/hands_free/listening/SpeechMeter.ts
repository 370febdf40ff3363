import { LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD } from "#/platform/pcm/samples";

/** Speech that is fainter than this part of the other speech comes from the next bed. */
const FAINTEST_VOICE = 1 / 3;
/** A loud syllable of the phone's voice compared with its average. */
const OWN_SYLLABLE = 3;
/** Shorter times without listening are no translation. */
const SHORTEST_VOICE_MS = 1000;

/** Tells whether a sound is about as loud as the speech that the hub has written down. */
export class SpeechMeter {
  /** How long there was no such sound. */
  quietMs = Infinity;
  #loudest = 0;
  #voice = 0;
  /** The average loudness of the phone's last translation in its own microphone. */
  #own = Infinity;
  #overheard = { ms: 0, level: 0 };

  /** Takes sound that is sent to the hub. */
  hear(ms: number, level: number): boolean {
    if (this.#overheard.ms > SHORTEST_VOICE_MS) this.#own = this.#overheard.level;
    this.#overheard = { ms: 0, level: 0 };
    this.#loudest = Math.max(level, this.#loudest);
    return this.#measure(ms, level, 0);
  }

  /** Takes sound that isn't sent, because the phone speaks. */
  overhear(ms: number, level: number): boolean {
    const { ms: before, level: average } = this.#overheard;
    this.#overheard = {
      ms: before + ms,
      level: average + ((level - average) * ms) / (before + ms),
    };
    return this.#measure(ms, level, Math.min(this.#own, this.#overheard.level) * OWN_SYLLABLE);
  }

  #measure(ms: number, level: number, own: number): boolean {
    const faintest = Math.max(
      LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD,
      this.#voice * FAINTEST_VOICE,
      own,
    );
    this.quietMs = level > faintest ? 0 : this.quietMs + ms;
    return this.quietMs === 0;
  }

  /** The hub has sent a final text: what was heard until now was speech. */
  noteText(): void {
    this.#voice = Math.max(this.#loudest, this.#voice);
    this.#loudest = 0;
  }
}
