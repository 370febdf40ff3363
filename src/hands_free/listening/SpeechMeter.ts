import { LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD } from "#/platform/pcm/samples";

/**
 * Speech that is fainter than this part of the other speech comes from the next bed. Without this check, one in seven
 * quick answers beside a talking neighbour has to be repeated.
 */
const FAINTEST_VOICE = 1 / 3;

/** Tells whether a sound is about as loud as the speech that the hub has understood. */
export class SpeechMeter {
  /** How long there was no such sound. */
  quietMs = Infinity;
  #loudest = 0;
  #voice = 0;

  /** Takes sound that is sent to the hub. */
  hear(ms: number, level: number): boolean {
    this.#loudest = Math.max(level, this.#loudest);
    return this.overhear(ms, level);
  }

  /** Takes sound that isn't sent, because the phone speaks. */
  overhear(ms: number, level: number): boolean {
    const faintest = Math.max(
      LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD,
      this.#voice * FAINTEST_VOICE,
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
