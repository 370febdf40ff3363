import { nextFrame } from ".";

/** For steps that must come after what has just been changed is drawn. */
export const waitForNextFrame = (): Promise<void> =>
  new Promise((resolve) => void nextFrame(resolve));
