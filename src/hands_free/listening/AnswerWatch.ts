import { SHORTEST_WORD_MS } from "#/platform/pcm/samples";
import type { Clock } from "#/platform/scheduling/clock";

/** By then even a late hub has begun to write down what it heard. */
const LATE_WORDS_LIMIT_MS = 5000;

interface AnswerMeans {
  clock: Clock;
  /** After so much silence the hub ends a sentence. */
  getEndingSilenceMs(): number;
  /** Otherwise it goes by the meaning, and may have heard on. */
  endsAtEachPause(): boolean;
  /** It has said that it hears nobody: what is said now waits for it. */
  isHubBusy(): boolean;
  onChange(): void;
}

/**
 * While the hub ends, translates and speaks a sentence it hears nobody. Where its word of that comes late, somebody
 * may have answered already, and has to say it again.
 */
export class AnswerWatch {
  /** Somebody wasn't heard. Holds until the next words. */
  isMissed = false;
  /** Somebody has spoken since the last finished sentence, and the hub may have heard them. */
  isAwaited = false;
  #hasWords = false;
  #quietMs = 0;
  #answerMs = 0;
  #sinceAnswerMs = 0;
  #isHeard = false;
  #stopWaiting = () => {};

  constructor(private readonly means: AnswerMeans) {}

  hear(ms: number, isLoud: boolean): void {
    const { getEndingSilenceMs, endsAtEachPause, isHubBusy } = this.means;
    const isPause = this.#quietMs >= getEndingSilenceMs();
    // Before the hub's first words it may have been a cough.
    const isNext = this.#answerMs > 0 || (isPause && this.#hasWords);
    if (isLoud && isNext && !isHubBusy()) this.#answerMs += ms;
    else if (isPause && !endsAtEachPause()) this.#answerMs = 0;
    this.#sinceAnswerMs = this.#answerMs > 0 ? this.#sinceAnswerMs + ms : 0;
    this.#quietMs = isLoud ? 0 : this.#quietMs + ms;
    this.#isHeard ||= isLoud;
  }

  /** The hub understands somebody. */
  noteWords(): void {
    this.#hasWords = true;
    // Late words of what was thrown away say nothing again.
    if (this.#isHeard || this.isAwaited) this.#settle(false);
  }

  /**
   * The hub has finished a sentence, and hears nobody until its translation was spoken, if it is. Gives how long ago
   * somebody began to say what it may write down next.
   */
  endTurn(isToBeSpoken: boolean): number {
    const sinceAnswerMs = this.#sinceAnswerMs;
    const isAnswered = this.#answerMs >= SHORTEST_WORD_MS;
    // A corrected sentence is no answer.
    const isStillMissed = this.isMissed && !this.#isHeard;
    this.forget();
    if (isStillMissed || (isAnswered && isToBeSpoken)) this.#settle(true);
    if (!isAnswered || isToBeSpoken) return 0;
    this.isAwaited = true;
    this.#stopWaiting = this.means.clock.after(LATE_WORDS_LIMIT_MS, () => this.#settle(true));
    return sinceAnswerMs;
  }

  /** The hub hasn't written down what it should have heard. */
  miss(): void {
    this.#settle(true);
  }

  /** What is being said is thrown away. */
  breakOff(isSpeech: boolean): void {
    const isMissed = isSpeech || this.#hasWords || this.isMissed;
    this.forget();
    this.#settle(isMissed);
  }

  /** What was said until now is dealt with. */
  forget(): void {
    this.#hasWords = false;
    this.#quietMs = 0;
    this.#answerMs = 0;
    this.#sinceAnswerMs = 0;
    this.#isHeard = false;
    this.#settle(false);
  }

  #settle(isMissed: boolean): void {
    this.#stopWaiting();
    this.isAwaited = false;
    if (isMissed === this.isMissed) return;
    this.isMissed = isMissed;
    this.means.onChange();
  }
}
