import type { AppState } from "#/platform/appState/types";
import type { Clock } from "#/platform/scheduling/clock";
import type { Sentences } from "../listening/Sentences";

/** So long the hub gets for its last text. */
const LIMIT_MS = 5000;
const CHECK_MS = 100;

interface LastWordsMeans {
  clock: Clock;
  appState: Pick<AppState, "current" | "subscribe">;
  sentences: Pick<Sentences, "isTextAwaited">;
}

/** Completes when the hub has written down all that was said, or won't. */
export async function whenWrittenDown(means: LastWordsMeans): Promise<void> {
  const { clock, appState, sentences } = means;
  const deadline = clock.now() + LIMIT_MS;
  // An app that was put aside gets no further turn.
  const isLeft = () => appState.current() !== "active";
  let look = () => {};
  const stopWatching = appState.subscribe(() => look());
  while (!isLeft() && clock.now() < deadline && sentences.isTextAwaited())
    await new Promise<void>((go) => {
      look = go;
      clock.after(CHECK_MS, go);
    });
  stopWatching();
}
