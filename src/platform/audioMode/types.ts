import type { Watchable } from "../Watched";

/**
 * The mode of the device's audio. Only the owner of the audio session listens, and while it does, whatever is
 * played leaves the microphone running. `listen` and `speak` give the way to say that this use is over.
 */
export type AudioMode = {
  listen(): () => void;
  speak(): () => void;
  /** A microphone hears what is said in the room, this device's own voices included. */
  readonly listening: Watchable<boolean>;
  /** Fails when an iPhone's audio can't be had, as in a call. Others don't tell. */
  whenReady(): Promise<void>;
};
