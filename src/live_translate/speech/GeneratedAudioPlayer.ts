/*
 * Turns the requests of one screen into a single observable state, while the speaking itself is
 * done by turns that several players can share. A request goes from a control's text player
 * through the toggle to play, which marks a new run as the current one, and later callbacks or
 * results of older runs no longer touch the state. Stopping reaches beyond this player, since it
 * cancels whatever the shared turns are speaking. Nothing starts unless the screen is in front.
 */
import { watchDoublePresses } from "#/design/buttons/doublePress";
import type { PlaybackState, TranslationPlayer } from "#/design/overlays/shownTranslation";
import { createLatestOnly } from "#/state/latestOnly";
import { type Watchable, Watched } from "#/platform/Watched";
import { isStreamingTtsCancellation } from "#/platform/speechStream/cancellation";
import type { SpeechTurns } from "./SpeechTurns";
import type { GeneratedAudioStatus, StreamingTtsRequest } from "./StreamingTtsRequest";

interface GeneratedAudioState {
  status: GeneratedAudioStatus;
  /** The control whose text is spoken. */
  activePlaybackId: string | undefined;
}

/** Plays one of the texts of a `GeneratedAudioPlayer`. */
export interface TextPlayer extends TranslationPlayer {
  readonly state: Watchable<PlaybackState & { status: GeneratedAudioStatus }>;
}

/**
 * Constant objects, so reading an unchanged status gives the identical object and observers that
 * compare by identity see no false change.
 */
const textStates = {
  idle: { status: "idle", canPlay: true, isLoading: false, isPlaying: false },
  generatingAudio: { status: "generatingAudio", canPlay: true, isLoading: true, isPlaying: false },
  playingAudio: { status: "playingAudio", canPlay: true, isLoading: false, isPlaying: true },
} as const;

interface GeneratedAudioPlayerMeans {
  turns: Pick<SpeechTurns, "speak" | "cancel">;
  getSpeed: () => number;
  onFailure: (error: unknown) => void;
}

const silence: GeneratedAudioState = { status: "idle", activePlaybackId: undefined };

/** Plays the generated speech of one screen, while that screen has the focus. */
export class GeneratedAudioPlayer {
  readonly state = new Watched(silence);
  private requestKey: string | undefined;
  private readonly runs = createLatestOnly();
  private readonly isDoublePress = watchDoublePresses();

  constructor(
    private readonly means: GeneratedAudioPlayerMeans,
    private isInFront: boolean,
  ) {}

  /** The returned players have no state of their own, so each render can create new ones. */
  readonly playerOf = (request: StreamingTtsRequest): TextPlayer => ({
    state: {
      get: () => {
        const { status, activePlaybackId } = this.state.get();
        // With "a" playing, the player of "a" reads "playingAudio" and the player of "b" reads
        // "idle", though both look at the same state.
        return textStates[activePlaybackId === request.playbackId ? status : "idle"];
      },
      subscribe: this.state.subscribe,
    },
    playOrStop: () => {
      if (!this.isDoublePress(request.playbackId)) void this.toggle(request);
    },
    stop: () => void this.stop(),
  });

  readonly comeToFront = (): void => {
    this.isInFront = true;
  };

  readonly leaveFront = (): void => {
    if (!this.isInFront) return;
    // An idle player must not stop anything: the cancellation is shared, so it would silence
    // speech that another screen has just started.
    if (this.state.get().status !== "idle") void this.stop();
    this.isInFront = false;
  };

  /** Gives true when the text was spoken to its end. */
  readonly play = async (request: StreamingTtsRequest): Promise<boolean> => {
    if (!this.isInFront) return false;
    const isCurrent = this.runs.begin();
    const { playbackId, requestKey } = request;
    this.requestKey = requestKey;
    this.show("generatingAudio", playbackId);
    // Lives outside the callback because a retried stream reports its start again. The state
    // follows each start, the request's own callback runs only at the first.
    let hasStarted = false;
    const onPlaybackStart = () => {
      if (!isCurrent()) return;
      this.show("playingAudio", playbackId);
      if (!hasStarted) request.onPlaybackStart?.();
      hasStarted = true;
    };
    try {
      await this.means.turns.speak(
        { ...request, speed: this.means.getSpeed(), onPlaybackStart },
        () => isCurrent() && this.show("generatingAudio", playbackId),
      );
      if (isCurrent()) this.fallSilent();
      return true;
    } catch (error) {
      // A newer run or a stop already owns the state. Falling silent here would wipe out the newer
      // run's status.
      if (!isCurrent()) return false;
      this.fallSilent();
      if (!isStreamingTtsCancellation(error)) this.means.onFailure(error);
      return false;
    }
  };

  /** Stops the request if it is loading or playing, otherwise plays it. */
  readonly toggle = async (request: StreamingTtsRequest): Promise<boolean> => {
    const { status, activePlaybackId } = this.state.get();
    // The control alone isn't enough: if it now shows another text, the request key differs and
    // the press plays the new text instead of stopping the old one.
    const isItsOwn =
      status !== "idle" &&
      activePlaybackId === request.playbackId &&
      this.requestKey === request.requestKey;
    if (!isItsOwn) return this.play(request);
    await this.stop();
    return false;
  };

  /** Stops all generated speech, also that of other screens. */
  readonly stop = (): Promise<void> => {
    // The run is cancelled before the turn, so the rejection that follows finds itself outdated
    // and reports nothing.
    this.runs.cancel();
    this.fallSilent();
    return this.means.turns.cancel();
  };

  private fallSilent(): void {
    this.requestKey = undefined;
    this.show("idle", undefined);
  }

  private show(status: GeneratedAudioStatus, activePlaybackId: string | undefined): void {
    const state = this.state.get();
    if (status === state.status && activePlaybackId === state.activePlaybackId) return;
    this.state.set(status === "idle" ? silence : { status, activePlaybackId });
  }
}
