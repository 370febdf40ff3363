import type { Watchable } from "#/platform/Watched";
import { getStore } from "#/state/storeHandle";
import type { OpenFullscreenViewer } from "#/state/sheets";
import {
  closeFullscreenViewer,
  openFullscreenViewer,
  setFullscreenViewerPlaybackAvailability,
  setFullscreenViewerPlaybackLoading,
  setFullscreenViewerPlaybackState,
} from "#/state/uiSection";

export interface PlaybackState {
  canPlay: boolean;
  isLoading: boolean;
  isPlaying: boolean;
}

/** Plays one translation, and alone keeps whether it plays. */
export interface TranslationPlayer {
  readonly state: Watchable<PlaybackState>;
  playOrStop(): void;
  stop(): void;
}

let player: TranslationPlayer | undefined;
let stopWatching = () => {};

function tellStore(): void {
  const { canPlay = false, isLoading = false, isPlaying = false } = player?.state.get() ?? {};
  const { dispatch } = getStore();
  dispatch(setFullscreenViewerPlaybackAvailability(canPlay));
  dispatch(setFullscreenViewerPlaybackLoading(isLoading));
  dispatch(setFullscreenViewerPlaybackState(isPlaying));
}

/** Shows a translation as large as it fits. Its button drives the player that the opener hands over. */
export function showTranslation(
  translation: OpenFullscreenViewer,
  itsPlayer: TranslationPlayer | null | undefined,
): void {
  stopWatching();
  player = itsPlayer ?? undefined;
  getStore().dispatch(openFullscreenViewer(translation));
  tellStore();
  stopWatching = player?.state.subscribe(tellStore) ?? (() => {});
}

/** What plays ends with it. */
export function hideTranslation(): void {
  const { isLoading = false, isPlaying = false } = player?.state.get() ?? {};
  if (isLoading || isPlaying) player?.stop();
  stopWatching();
  player = undefined;
  getStore().dispatch(closeFullscreenViewer());
}

/** Gives false when the player is busy. */
export function playOrStopShown(): boolean {
  if (!player || player.state.get().isLoading) return false;
  player.playOrStop();
  return true;
}
