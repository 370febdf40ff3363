import { wait } from "#/platform/scheduling/wait";
import { isOnline } from "#/services/backendClient";
import { untilStartupLimit } from "#/state/startupLimit";

const OFFLINE_QUESTION_MS = 4000;

/** Resolves when a request that takes long has gone out into a dead network. Those can stay open for minutes. */
async function untilFoundOffline(): Promise<void> {
  await wait(OFFLINE_QUESTION_MS);
  if (await isOnline().catch(() => true)) await new Promise<never>(() => {});
}

/** Waits for an answer at the start of the app, but only while one can be expected and the start may still take. */
export function unlessSilent<T>(answer: Promise<T>): Promise<T | undefined> {
  const silence = Promise.race([untilFoundOffline(), untilStartupLimit()]);
  return Promise.race([answer, silence.then(() => undefined)]);
}
