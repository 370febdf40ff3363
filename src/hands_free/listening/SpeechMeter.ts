import { LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD } from "#/platform/pcm/samples";

/** Whoever is fainter than this part of the others doesn't speak to the phone, but at the next bed. */
const FAINTEST_VOICE = 1 / 3;
/** With each text: the next one may speak more softly. */
const KEPT = 0.9;

/** Tells whether somebody is about as loud as those whose words the hub has written down. */
export class SpeechMeter {
  /** Since somebody was. */
  quietMs = Infinity;
  #loudest = 0;
  #voice = 0;

  /** Takes what the hub hears, too. */
  hear(ms: number, level: number): boolean {
    this.#loudest = Math.max(level, this.#loudest);
    return this.overhear(ms, level);
  }

  /** Takes what the hub doesn't hear. */
  overhear(ms: number, level: number): boolean {
    const faintest = Math.max(
      LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD,
      this.#voice * FAINTEST_VOICE,
    );
    this.quietMs = level > faintest ? 0 : this.quietMs + ms;
    return this.quietMs === 0;
  }

  /** The hub has finished a text. */
  noteText(): void {
    this.#voice = Math.max(this.#loudest, this.#voice * KEPT);
    this.#loudest = 0;
  }
}
