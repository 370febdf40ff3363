import { wait } from "#/platform/scheduling/wait";
import { isOnline } from "#/services/backendClient";
import { untilStartupLimit } from "#/state/startupLimit";

const OFFLINE_QUESTION_MS = 4000;

/** Resolves when there is no answer after some seconds and no network: such requests can stay open for minutes. */
async function untilFoundOffline(): Promise<void> {
  await wait(OFFLINE_QUESTION_MS);
  if (await isOnline().catch(() => true)) await new Promise<never>(() => {});
}

/** Waits for an answer at the app's start. Gives up without a network and at the start's time limit. */
export function unlessSilent<T>(answer: Promise<T>): Promise<T | undefined> {
  const silence = Promise.race([untilFoundOffline(), untilStartupLimit()]);
  return Promise.race([answer, silence.then(() => undefined)]);
}
