import { LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD } from "#/platform/pcm/samples";

/** Speech is louder than the room by this much. */
const ABOVE_ROOM = 2;
/** A noise that goes on for so long belongs to the room. */
const ROOM_MS = 3000;
/** A noisy ward. Until the room was heard it may be one. */
const NOISY_ROOM = 200;
/** Whoever is fainter than that part of the others doesn't speak to the phone. */
const FAINTEST_VOICE = 1 / 3;
/** Between two syllables. */
const GAP_MS = 200;

/** Tells whether somebody is as loud as those whose words the hub has written down. */
export class SpeechMeter {
  #room = NOISY_ROOM;
  /** The loudest since the hub's latest text. */
  #peak = 0;
  /** How loud they are who speak to the phone. */
  #voice = 0;
  quietMs = Infinity;

  get isLoud(): boolean {
    return this.quietMs < GAP_MS;
  }

  /** The hub has written down what was heard. Somebody may speak more softly than the one before them. */
  noteText(): void {
    this.#voice = Math.max(this.#peak, this.#voice * 0.9);
    this.#peak = 0;
  }

  hear(ms: number, level: number): boolean {
    this.#peak = Math.max(level, this.#peak);
    // A microphone that has just been opened gives no sound yet.
    if (level > 0 || this.#room !== NOISY_ROOM)
      this.#room = Math.min(level, this.#room + ((level - this.#room) * ms) / ROOM_MS);
    return this.overhear(ms, level);
  }

  /** The phone's own voice is neither the room's noise nor anybody's. */
  overhear(ms: number, level: number): boolean {
    const least = Math.max(
      LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD,
      this.#room * ABOVE_ROOM,
      this.#voice * FAINTEST_VOICE,
    );
    this.quietMs = level > least ? 0 : this.quietMs + ms;
    return level > least;
  }
}
