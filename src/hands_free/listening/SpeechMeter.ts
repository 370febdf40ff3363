import { LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD } from "#/platform/pcm/samples";

/** Whoever is fainter than this part of the others doesn't speak to the phone, but at the next bed. */
const FAINTEST_VOICE = 1 / 3;
/** A syllable of the phone's own voice is louder than the whole of it by this much. */
const OWN_SYLLABLE = 3;
/** With its cue and its echo. */
const SHORTEST_VOICE_MS = 1000;

/** Tells whether somebody is about as loud as those whose words the hub has written down. */
export class SpeechMeter {
  /** Since somebody was. */
  quietMs = Infinity;
  #loudest = 0;
  #voice = 0;
  /** How loud the phone itself was when it last spoke. Somebody may speak all through it now. */
  #own = Infinity;
  #overheard = { ms: 0, level: 0 };

  /** Takes what the hub hears, too. */
  hear(ms: number, level: number): boolean {
    if (this.#overheard.ms > SHORTEST_VOICE_MS) this.#own = this.#overheard.level;
    this.#overheard = { ms: 0, level: 0 };
    this.#loudest = Math.max(level, this.#loudest);
    return this.#measure(ms, level, 0);
  }

  /** Takes what the hub doesn't hear: the phone speaks, and perhaps somebody beside it. */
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

  /** The hub has finished a text. */
  noteText(): void {
    this.#voice = Math.max(this.#loudest, this.#voice);
    this.#loudest = 0;
  }
}
