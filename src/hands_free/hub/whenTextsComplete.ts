import type { AppState } from "#/platform/appState/types";
import type { Clock } from "#/platform/scheduling/clock";
import type { Sentences } from "../listening/Sentences";

/** Limit for the hub's last text after the stop button. */
const LIMIT_MS = 5000;
const CHECK_MS = 100;

interface LastWordsMeans {
  clock: Clock;
  appState: Pick<AppState, "current" | "subscribe">;
  sentences: Pick<Sentences, "isTextAwaited">;
}

/** Completes when the hub has sent the last text, or after 5 s. */
export async function whenTextsComplete(means: LastWordsMeans): Promise<void> {
  const { clock, appState, sentences } = means;
  const deadline = clock.now() + LIMIT_MS;
  // Android runs no timers in the background, so the wait ends there. Otherwise the connection would stay open.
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
