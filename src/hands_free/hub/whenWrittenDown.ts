import type { AppState } from "#/platform/appState/types";
import type { Clock } from "#/platform/scheduling/clock";

/** So long the hub gets for its last text. */
const LIMIT_MS = 5000;
/** What was said in one breath may come as two texts. */
export const NEXT_TEXT_MS = 1500;
const CHECK_MS = 100;

interface LastWordsMeans {
  clock: Clock;
  appState: Pick<AppState, "current" | "subscribe">;
  /** Something that was said has no last text yet. */
  isMissing(): boolean;
  getLastTextAt(): number;
}

/** Completes when the hub has written down all that was said, or won't. */
export async function whenWrittenDown(means: LastWordsMeans): Promise<void> {
  const { clock, appState, isMissing, getLastTextAt } = means;
  const deadline = clock.now() + LIMIT_MS;
  // An app that was put aside gets no further turn.
  const isLeft = () => appState.current() !== "active";
  const isAwaited = () => isMissing() || clock.now() < getLastTextAt() + NEXT_TEXT_MS;
  let look = () => {};
  const stopWatching = appState.subscribe(() => look());
  while (!isLeft() && clock.now() < deadline && isAwaited())
    await new Promise<void>((go) => {
      look = go;
      clock.after(CHECK_MS, go);
    });
  stopWatching();
}
