import type { Watchable } from "../Watched";

/**
 * The device's audio mode. Only the owner of the audio session may call `listen`; until that ends, playback leaves the
 * microphone running. Both return a function that ends the use.
 */
export type AudioMode = {
  listen(): () => void;
  speak(): () => void;
  /** Whether a microphone is open. It also picks up what this device plays. */
  readonly listening: Watchable<boolean>;
  /** Rejects when an iPhone's audio isn't available, as during a call. Other systems don't report that. */
  whenReady(): Promise<void>;
};
