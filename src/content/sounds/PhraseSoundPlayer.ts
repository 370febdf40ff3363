import { watchDoublePresses } from "#/design/buttons/doublePress";
import type { PlaybackState, TranslationPlayer } from "#/design/overlays/shownTranslation";
import { needsPress } from "#/platform/audioPlayback/needsPress";
import type { PlaybackOptions } from "#/platform/audioPlayback/types";
import { NoSoundOutputError } from "#/platform/loudspeaker/NoSoundOutputError";
import type { Voice, VoiceTurn } from "#/platform/voice/voice";
import { createLatestOnly } from "#/state/latestOnly";
import { Watched } from "#/platform/Watched";
import type { FetchedSound } from "./soundFiles";
import { wait } from "#/platform/scheduling/wait";
import { withinLimit } from "#/platform/scheduling/withinLimit";

/** Time for a screen reader to finish reading out the button. */
export const SCREEN_READER_WAIT_MS = 1500;

/** For both attempts together, since a patient is waiting. A late sound is stored for the next press. */
export const LONGEST_FETCH_MS = 8000;

/** What the player needs from its environment, for one recording. */
export interface SoundMeans {
  voice: Pick<Voice, "take">;
  /** Plays the file on the device, to its end. */
  play(turn: VoiceTurn, options: PlaybackOptions): Promise<void>;
  /** Also loads it, so that it plays at once. */
  isKept(): Promise<boolean>;
  fetch(): Promise<FetchedSound>;
  /** Whether the backend has said before that there is no recording. */
  isKnownMissing(): boolean;
  isScreenReaderOn(): boolean;
  /** Resolves with false when the user doesn't want to hear a sensitive phrase. */
  getConsent(isStillWanted: () => boolean): Promise<boolean>;
  reportFailure(step: "fetch" | "load" | "play", error: unknown): void;
  alertFailure(wasAskedFor: boolean, error?: unknown): void;
  alertMissing(): void;
}

export interface SoundEvents {
  /** A start was accepted; nothing may be heard yet. */
  onTranslationPlayed?: () => void;
  onPlayStop?: () => void;
  /** Heard to the end. */
  onPlaybackFinished?: () => void;
}

/**
 * Plays one recording, after fetching it when it isn't on the device. A new press, a stop or leaving the screen cancels
 * whatever was started before.
 */
export class PhraseSoundPlayer implements TranslationPlayer {
  /** It can't play once it is known that there is no recording. */
  readonly state: Watched<PlaybackState>;
  #turn?: VoiceTurn;
  readonly #latest = createLatestOnly();
  readonly #means: SoundMeans;
  #events: SoundEvents = {};
  /** Checked in advance, so that a press plays the sound at once. */
  #isKept = false;
  #wasAskedFor = false;
  readonly #isDoublePress = watchDoublePresses();

  constructor(means: SoundMeans, canPlay = true) {
    this.#means = means;
    this.state = new Watched<PlaybackState>({
      isPlaying: false,
      isLoading: false,
      canPlay: canPlay && !means.isKnownMissing(),
    });
  }

  /** Replaces the callbacks. */
  tell(events: SoundEvents): void {
    this.#events = events;
  }

  async prepare(): Promise<void> {
    this.#isKept = await this.#means.isKept().catch(() => false);
    if (this.#means.isKnownMissing()) await this.#lookAgain();
  }

  /** Checks whether a missing recording has been made since. A failure isn't told, since the user didn't ask for it. */
  async #lookAgain(): Promise<void> {
    if (!this.#isKept) this.#isKept = (await this.#means.fetch()).outcome === "kept";
    if (this.#isKept) this.#change({ canPlay: true });
  }

  readonly playOrStop = (): void => {
    if (this.#isDoublePress()) return;
    const { canPlay, isLoading, isPlaying } = this.state.get();
    if (isPlaying) this.stop();
    else if (!canPlay) this.#means.alertMissing();
    else if (!isLoading) void this.#playWhenRead(this.#latest.begin());
  };

  /** Plays as soon as the phrase is opened. */
  async autoplay(): Promise<void> {
    this.#wasAskedFor = false;
    if (this.state.get().canPlay) await this.#start(this.#takeVoice(), this.#latest.begin());
  }

  stop(): void {
    const { isPlaying, isLoading } = this.state.get();
    this.leave();
    if (isPlaying || isLoading) this.#events.onPlayStop?.();
  }

  /** Stops without calling `onPlayStop`, as when the screen is left. */
  readonly leave = (): void => {
    this.#latest.cancel();
    this.#release();
    this.#change({ isPlaying: false, isLoading: false });
  };

  async #playWhenRead(isCurrent: () => boolean): Promise<void> {
    this.#wasAskedFor = true;
    const turn = this.#takeVoice();
    if (this.#means.isScreenReaderOn()) await wait(SCREEN_READER_WAIT_MS);
    if (isCurrent()) await this.#start(turn, isCurrent);
  }

  /** Takes the loudspeaker, stopping the current voice. This sound stops in turn when another voice takes it. */
  #takeVoice(): VoiceTurn {
    this.#release();
    const turn = this.#means.voice.take();
    this.#turn = turn;
    turn.signal.addEventListener("abort", () => {
      if (this.#turn === turn) this.stop();
    });
    return turn;
  }

  async #start(turn: VoiceTurn, isCurrent: () => boolean): Promise<void> {
    if (!(await this.#means.getConsent(isCurrent)) || !isCurrent()) return;
    this.#events.onTranslationPlayed?.();
    this.#change({ isLoading: true });
    if (!this.#isKept) await this.prepare();
    if (!isCurrent()) return;
    if (this.#isKept) await this.#play(turn, isCurrent, () => this.#fetchAndPlay(turn, isCurrent));
    else await this.#fetchAndPlay(turn, isCurrent);
  }

  async #fetchAndPlay(turn: VoiceTurn, isCurrent: () => boolean): Promise<void> {
    const fetched = await withinLimit(this.#fetch(isCurrent), LONGEST_FETCH_MS).catch(
      (error: unknown): FetchedSound => ({ outcome: "failed", error }),
    );
    if (!isCurrent()) return;
    if (fetched.outcome === "kept") return this.#play(turn, isCurrent, () => this.#giveUp());
    if (fetched.outcome === "none") {
      this.#release();
      return this.#change({ canPlay: false, isLoading: false });
    }
    this.#means.reportFailure("fetch", fetched.error);
    this.#giveUp();
  }

  /** Repeats the request once after a failure. */
  async #fetch(isCurrent: () => boolean): Promise<FetchedSound> {
    const fetched = await this.#means.fetch();
    return fetched.outcome === "failed" && isCurrent() ? this.#means.fetch() : fetched;
  }

  #giveUp(): void {
    // Also cancels the second attempt, or the next press would have to wait for it.
    this.leave();
    this.#means.alertFailure(this.#wasAskedFor);
  }

  /** `onUnreadable`: the file is there and can't be played, so it may have been damaged. */
  async #play(
    turn: VoiceTurn,
    isCurrent: () => boolean,
    onUnreadable: () => void | Promise<void>,
  ): Promise<void> {
    try {
      await this.#means.play(turn, {
        onStarted: () => this.#change({ isPlaying: true, isLoading: false }),
      });
    } catch (error) {
      if (!isCurrent()) return;
      if (needsPress(error)) return this.leave();
      if (error instanceof NoSoundOutputError) {
        this.stop();
        return this.#means.alertFailure(this.#wasAskedFor, error);
      }
      const hasBegun = this.state.get().isPlaying;
      this.#means.reportFailure(hasBegun ? "play" : "load", error);
      return hasBegun ? this.stop() : onUnreadable();
    }
    if (!isCurrent()) return;
    this.#events.onPlaybackFinished?.();
    this.stop();
  }

  #release(): void {
    const turn = this.#turn;
    this.#turn = undefined;
    turn?.end();
  }

  #change(change: Partial<PlaybackState>): void {
    const before = this.state.get();
    const fields = Object.keys(change) as (keyof PlaybackState)[];
    if (fields.some((field) => change[field] !== before[field]))
      this.state.set({ ...before, ...change });
  }
}
