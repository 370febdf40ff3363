/** Plays the speech of one shown translation. Its owner replaces it whenever its player changes. */
export interface FullscreenPlaybackController {
  playOrStop: () => void;
  stop: () => void;
  canPlay: boolean;
  isLoading: boolean;
}

export interface FullscreenPlaybackReference {
  current: FullscreenPlaybackController | null | undefined;
}

let registered: FullscreenPlaybackReference | undefined;

/** Called right before the viewer is opened, so that it drives the player of what it shows. */
export function setFullscreenPlaybackController(reference?: FullscreenPlaybackReference): void {
  registered = reference;
}

export function getFullscreenPlaybackController(): FullscreenPlaybackReference | undefined {
  return registered;
}
