import { getStore } from "#/state/storeHandle";
import {
  setFullscreenViewerPlaybackAvailability,
  setFullscreenViewerPlaybackLoading,
  setFullscreenViewerPlaybackState,
} from "#/state/uiSection";

export interface PlaybackState {
  canPlay: boolean;
  isLoading: boolean;
  isPlaying: boolean;
}

/** Plays the speech of one shown translation. Its owner replaces it whenever its player changes. */
export interface FullscreenPlaybackController extends PlaybackState {
  playOrStop: () => void;
  stop: () => void;
}

export interface FullscreenPlaybackReference {
  current: FullscreenPlaybackController | null | undefined;
}

let registered: FullscreenPlaybackReference | undefined;

/** Called right before the viewer is opened, so that it drives the player of what it shows. */
export function setFullscreenPlaybackController(reference?: FullscreenPlaybackReference): void {
  registered = reference;
}

/** Tells the viewer how the player does that it drives. What others play is none of its business. */
export function tellFullscreenViewer(
  reference: FullscreenPlaybackReference,
  { canPlay, isLoading, isPlaying }: Partial<PlaybackState>,
): void {
  if (registered !== reference) return;
  const { dispatch } = getStore();
  if (canPlay !== undefined) dispatch(setFullscreenViewerPlaybackAvailability(canPlay));
  if (isLoading !== undefined) dispatch(setFullscreenViewerPlaybackLoading(isLoading));
  if (isPlaying !== undefined) dispatch(setFullscreenViewerPlaybackState(isPlaying));
}

export function getFullscreenPlaybackController(): FullscreenPlaybackReference | undefined {
  return registered;
}
