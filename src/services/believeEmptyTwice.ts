import { wait } from "#/platform/scheduling/wait";
import type { Answer } from "./askBackend";

const PAUSE_MS = 1000;

/**
 * Asks once more where a list that held something comes back empty: a backend in trouble can answer so too, and one
 * such answer must not take away what people work with.
 */
export async function believeEmptyTwice<T>(
  ask: () => Promise<Answer<T[]>>,
  known: readonly unknown[],
): Promise<Answer<T[]>> {
  const answer = await ask();
  if (!answer.ok || answer.value.length > 0 || known.length === 0) return answer;
  await wait(PAUSE_MS);
  return ask();
}
