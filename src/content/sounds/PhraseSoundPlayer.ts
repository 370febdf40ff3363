import { watchDoublePresses } from "#/design/buttons/doublePress";
import { needsPress } from "#/platform/audioPlayback/needsPress";
import type { Play, Playback } from "#/platform/audioPlayback/types";
import { createLatestOnly } from "#/state/latestOnly";
import { Watched } from "#/state/Watched";
import { registerPhraseAudioPlayback, stopAllPhraseAudioPlayback } from "./playingSounds";
import type { FetchedSound } from "./soundFiles";

/** Time for a screen reader to finish reading out the button. */
export const SCREEN_READER_WAIT_MS = 1500;

interface SoundPlayerState {
  isPlaying: boolean;
  isLoading: boolean;
  /** False once it is known that there is no recording. */
  canPlay: boolean;
}

/** What the player needs of the world, for one recording. */
export interface SoundMeans {
  /** Plays the file on the device. */
  play(options: Parameters<Play>[1]): Playback;
  /** Reads it ahead too. */
  isKept(): Promise<boolean>;
  fetch(): Promise<FetchedSound>;
  isOnline(): Promise<boolean>;
  isScreenReaderOn(): boolean;
  /** Resolves with false when the user doesn't want to hear a sensitive phrase. */
  getConsent(isStillWanted: () => boolean): Promise<boolean>;
  reportFailure(step: "fetch" | "load" | "play", error: unknown): void;
  alertFailure(): void;
}

export interface SoundEvents {
  /** A start was accepted; nothing may be heard yet. */
  onTranslationPlayed?: () => void;
  onPlayStop?: () => void;
  /** Heard to the end. */
  onPlaybackFinished?: () => void;
}

/**
 * Plays one recording, after fetching it when it isn't on the device. Whatever was begun before the last
 * press, stop or leave comes to nothing.
 */
export class PhraseSoundPlayer {
  readonly state: Watched<SoundPlayerState>;
  #playback?: Playback;
  #unregister = () => {};
  readonly #latest = createLatestOnly();
  readonly #means: SoundMeans;
  #events: SoundEvents = {};
  /** Looked up ahead, so that a press is heard at once. */
  #isKept = false;
  readonly #isDoublePress = watchDoublePresses();

  constructor(means: SoundMeans, canPlay = true) {
    this.#means = means;
    this.state = new Watched<SoundPlayerState>({ isPlaying: false, isLoading: false, canPlay });
  }

  /** Tells these in place of the former ones. */
  tell(events: SoundEvents): void {
    this.#events = events;
  }

  async prepare(): Promise<void> {
    this.#isKept = await this.#means.isKept().catch(() => false);
  }

  playOrStop(): void {
    if (this.#isDoublePress()) return;
    const { canPlay, isLoading, isPlaying } = this.state.get();
    if (isPlaying) this.stop();
    else if (canPlay && !isLoading) void this.#playWhenRead(this.#latest.begin());
  }

  /** Plays without having been asked, where that needs nothing the device can't have now. */
  async autoplay(): Promise<void> {
    const isCurrent = this.#latest.begin();
    await this.prepare();
    const isPossible = this.#isKept || (await this.#means.isOnline());
    if (isPossible && isCurrent() && this.state.get().canPlay) await this.#start(isCurrent);
  }

  stop(): void {
    const { isPlaying, isLoading } = this.state.get();
    this.leave();
    if (isPlaying || isLoading) this.#events.onPlayStop?.();
  }

  /** Ends everything without a word, as when the screen is left. */
  readonly leave = (): void => {
    this.#latest.cancel();
    this.#release();
    this.#change({ isPlaying: false, isLoading: false });
  };

  async #playWhenRead(isCurrent: () => boolean): Promise<void> {
    if (this.#means.isScreenReaderOn())
      await new Promise((resolve) => setTimeout(resolve, SCREEN_READER_WAIT_MS));
    if (isCurrent()) await this.#start(isCurrent);
  }

  async #start(isCurrent: () => boolean): Promise<void> {
    if (!(await this.#means.getConsent(isCurrent)) || !isCurrent()) return;
    this.#events.onTranslationPlayed?.();
    this.#release();
    // Two voices at once are understood by nobody.
    stopAllPhraseAudioPlayback();
    this.#unregister = registerPhraseAudioPlayback(() => this.stop());
    this.#change({ isLoading: true });
    if (!this.#isKept) await this.prepare();
    if (!isCurrent()) return;
    if (this.#isKept) this.#play(isCurrent, () => void this.#fetchAndPlay(isCurrent));
    else await this.#fetchAndPlay(isCurrent);
  }

  async #fetchAndPlay(isCurrent: () => boolean): Promise<void> {
    const fetched = await this.#means.fetch();
    if (!isCurrent()) return;
    if (fetched.outcome === "kept") return this.#play(isCurrent, () => this.#giveUp());
    if (fetched.outcome === "none") {
      this.#release();
      return this.#change({ canPlay: false, isLoading: false });
    }
    this.#means.reportFailure("fetch", fetched.error);
    this.#giveUp();
  }

  #giveUp(): void {
    this.#release();
    this.#change({ isLoading: false });
    this.#means.alertFailure();
  }

  /** `onUnreadable`: the file is there and can't be played, so it may have been damaged. */
  #play(isCurrent: () => boolean, onUnreadable: () => void): void {
    this.#playback = this.#means.play({
      onStarted: () => this.#change({ isPlaying: true, isLoading: false }),
      onEnded: () => {
        this.#events.onPlaybackFinished?.();
        this.stop();
      },
      onError: (error) => {
        if (!isCurrent()) return;
        if (needsPress(error)) return this.leave();
        const hasBegun = this.state.get().isPlaying;
        this.#means.reportFailure(hasBegun ? "play" : "load", error);
        if (hasBegun) this.stop();
        else onUnreadable();
      },
    });
  }

  #release(): void {
    this.#unregister();
    this.#playback?.stop();
    this.#playback = undefined;
  }

  #change(change: Partial<SoundPlayerState>): void {
    const before = this.state.get();
    const fields = Object.keys(change) as (keyof SoundPlayerState)[];
    if (fields.some((field) => change[field] !== before[field]))
      this.state.set({ ...before, ...change });
  }
}
