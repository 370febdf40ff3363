import { SHORTEST_WORD_MS, LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD } from "#/platform/pcm/samples";
import { type Clock, orNothingAfter } from "#/platform/scheduling/clock";

/** Speech is louder than the room by this much. */
const ABOVE_ROOM = 2;
/** A noise that goes on for so long belongs to the room. */
const ROOM_MS = 3000;
/** A noisy ward. Until the room was heard it may be one. */
const NOISY_ROOM = 200;
/** By then a breath will do as a pause: nobody goes unheard for long, however restless the room is. */
const PATIENCE_MS = 5000;
const BREATH_MS = 200;
/** So long one has to listen beside the phone's own sound to know whether somebody speaks. */
const CLEAR_MS = 60;
const CLEAR_LIMIT_MS = 400;
/** A cue may be too short for a microphone that hears the phone, or somebody speaks all through it. */
const VOICE_MS = 1000;
/** By then a voice has begun. Whoever is heard later may be a person. */
const VOICE_BEGUN_MS = 600;

interface DeafnessMeans {
  clock: Clock;
  /** After so much silence a sentence has ended. */
  getPauseMs(): number;
  /** `isMissed` or `isHearing` has changed. */
  onChange(): void;
}

/**
 * While the phone speaks, or another microphone takes over, the app hears nobody to the end. One rule for all of it:
 * a sentence during which the app was deaf for a moment doesn't count, none of it, and somebody is told. A sentence is
 * what is said between two pauses.
 */
export class Deafness {
  /** Somebody wasn't heard and has to say it again. Holds until the next words. */
  isMissed = false;
  #isDeaf = false;
  /** Of the sentence that is being said. */
  #speechMs = 0;
  #quietMs = 0;
  /** The app was deaf during a part of it. */
  #isBroken = false;
  #brokenMs = 0;
  /** Nobody has to say it again. */
  #isSettled = false;
  /** How loud it is when nobody speaks. */
  #room = NOISY_ROOM;
  /** The microphone hears the phone's own sound. Without echo, or with a headset, people are heard beside it. */
  #hearsItself?: boolean;
  #ownSound = { ms: 0, heardAt: Infinity };
  /** Since it hid whoever spoke. */
  #clearMs = Infinity;
  #onPause = () => {};
  #pause?: Promise<true>;

  constructor(private readonly means: DeafnessMeans) {}

  /** What is said now counts. */
  get isHearing(): boolean {
    return !this.#isDeaf && !this.#isBroken;
  }

  /** Somebody is in the middle of a sentence. */
  get isSpeaking(): boolean {
    return this.#speechMs > 0;
  }

  /** Gives whether that cuts somebody off: whatever is made of the half that was heard isn't what they said. */
  begin(): boolean {
    if (this.#isDeaf) return false;
    const isCutOff = this.#speechMs >= SHORTEST_WORD_MS && !this.#isBroken;
    this.#isDeaf = true;
    this.#isBroken ||= this.#speechMs > 0;
    if (isCutOff) this.isMissed = true;
    this.means.onChange();
    return isCutOff;
  }

  end(): void {
    if (!this.#isDeaf) return;
    this.#isDeaf = false;
    this.means.onChange();
  }

  /** Takes each piece of sound in turn. Gives nothing when it doesn't count, and else whether somebody speaks in it. */
  hear(ms: number, level: number): { isSpeech: boolean } | undefined {
    this.#learnFromOwnSound();
    const isSpeech = this.#isSpeech(ms, level);
    // The pause itself counts again.
    this.#follow(ms, isSpeech);
    return this.isHearing ? { isSpeech } : undefined;
  }

  /**
   * Takes the sound that can't count, so that whoever speaks meanwhile is told. A cue is louder than a voice: what is
   * heard of it is nobody, and proves nothing.
   */
  overhear(ms: number, level: number, isOwnSound: boolean, isCue = false): void {
    if (!isOwnSound) this.#learnFromOwnSound();
    // The phone's own voice isn't the room's noise.
    const isMasked = isCue || (isOwnSound && this.#hearsItself !== false);
    const isSpeech = isMasked ? this.#isAboveRoom(level) : this.#isSpeech(ms, level);
    if (isOwnSound && !isCue) {
      if (isSpeech) this.#ownSound.heardAt = Math.min(this.#ownSound.heardAt, this.#ownSound.ms);
      this.#ownSound.ms += ms;
    }
    if (isMasked) this.#clearMs = -ms;
    this.#follow(ms, isSpeech && !isMasked);
  }

  /**
   * Completes at once when nobody is in the middle of a sentence, and else at their next pause. Right after the phone
   * has spoken it takes a moment to know.
   */
  async whenPause(): Promise<void> {
    if (this.#clearMs < CLEAR_MS) await this.#waitForPause(CLEAR_LIMIT_MS);
    if (this.#speechMs > 0) await this.#waitForPause(PATIENCE_MS);
  }

  /** Something was lost in another way. */
  miss(): void {
    this.#tell(true);
  }

  /** Somebody was understood, or nobody has to say anything again: whoever is speaking neither. */
  settle(): void {
    this.#isSettled = this.#speechMs > 0;
    this.#tell(false);
  }

  #tell(isMissed: boolean): void {
    if (this.isMissed === isMissed) return;
    this.isMissed = isMissed;
    this.means.onChange();
  }

  #isAboveRoom(level: number): boolean {
    return level > LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD && level > this.#room * ABOVE_ROOM;
  }

  #isSpeech(ms: number, level: number): boolean {
    const isSpeech = this.#isAboveRoom(level);
    // A microphone that has just been opened gives no sound yet.
    if (level === 0 && this.#room === NOISY_ROOM) return false;
    // Between two words one hears the room.
    this.#room = Math.min(level, this.#room + ((level - this.#room) * ms) / ROOM_MS);
    return isSpeech;
  }

  #follow(ms: number, isSpeech: boolean): void {
    const before = [this.isMissed, this.isHearing].join();
    this.#clearMs += ms;
    if (isSpeech) {
      this.#speechMs += ms;
      this.#quietMs = 0;
      this.#isBroken ||= this.#isDeaf;
    } else this.#quietMs += ms;
    if (this.#isBroken) {
      this.#brokenMs += ms;
      this.isMissed ||= isSpeech && !this.#isSettled && this.#speechMs >= SHORTEST_WORD_MS;
    }
    const pauseMs = this.#brokenMs > PATIENCE_MS ? BREATH_MS : this.means.getPauseMs();
    if (this.#speechMs > 0 && this.#quietMs >= pauseMs) this.endSentence();
    if (this.#speechMs === 0 && this.#clearMs >= CLEAR_MS) this.#onPause();
    if (before !== [this.isMissed, this.isHearing].join()) this.means.onChange();
  }

  /** What was said until now counts, and whatever follows is another sentence. */
  endSentence(): void {
    this.#speechMs = 0;
    this.#isBroken = false;
    this.#brokenMs = 0;
    this.#isSettled = false;
  }

  async #waitForPause(limitMs: number): Promise<void> {
    this.#pause ??= new Promise((resolve) => {
      this.#onPause = () => {
        this.#pause = undefined;
        resolve(true);
      };
    });
    await orNothingAfter(this.means.clock, limitMs, this.#pause);
  }

  /** A person may have spoken beside it, so only a voice proves more than the first sound. */
  #learnFromOwnSound(): void {
    const { ms, heardAt } = this.#ownSound;
    if (ms === 0) return;
    this.#ownSound = { ms: 0, heardAt: Infinity };
    const isHeard = heardAt < Infinity;
    const isProof = ms >= VOICE_MS && (!isHeard || heardAt < VOICE_BEGUN_MS);
    if (isProof || this.#hearsItself === undefined) this.#hearsItself = isHeard;
  }
}
