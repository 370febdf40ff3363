import { tryUntilDone } from "./tryUntilDone";

export interface Repeater {
  /** Repeats a request after growing pauses, and when the network returns. Replaces an earlier one. */
  repeat(ask: () => void): void;
  /** To be called when the response has arrived or is no longer needed. */
  stop(): void;
}

/** Repeats requests for lists that would otherwise look empty after a failure. */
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
