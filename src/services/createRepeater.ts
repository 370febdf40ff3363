import { tryUntilDone } from "./tryUntilDone";

export interface Repeater {
  /** Asks again after growing pauses, and when the network returns. The latest question takes the place of others. */
  repeat(ask: () => void): void;
  /** Once the answer has come, or isn't needed any more. */
  stop(): void;
}

/** For lists that would look empty although their content hasn't been loaded yet. */
export function createRepeater(): Repeater {
  let stopTrying: (() => void) | undefined;
  let latest = () => {};
  return {
    repeat(ask) {
      latest = ask;
      stopTrying ??= tryUntilDone(async () => {
        latest();
        return false;
      });
    },
    stop() {
      stopTrying?.();
      stopTrying = undefined;
    },
  };
}
