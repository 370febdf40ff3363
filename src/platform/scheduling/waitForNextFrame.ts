import { nextFrame } from ".";

/** For steps that must run after the current changes are drawn. */
export const waitForNextFrame = (): Promise<void> =>
  new Promise((resolve) => void nextFrame(resolve));
