import { clock, orNothingAfter } from "#/platform/scheduling/clock";
import type { Answer } from "#/services/askBackend";

/** Keeps the whole wait, with what comes before and after, under ten seconds. */
const LONGEST_WAIT_MS = 8000;

/** Sends a recording to the backend and waits for the answer, but not for long. */
export class RecordingQuestion<T> {
  readonly #asked: Promise<Answer<T>>[] = [];

  constructor(private readonly send: () => Promise<Answer<T>>) {}

  /**
   * Gives the answer, or nothing when it takes too long. A second try also takes a late answer to the first: without
   * that, a long recording would never get through on a slow line.
   */
  ask(): Promise<Answer<T> | undefined> {
    const latest = this.send();
    this.#asked.push(latest);
    const good = this.#asked.map(async (asked) => {
      const answer = await asked;
      return answer.ok ? answer : Promise.reject(new Error(answer.why));
    });
    return orNothingAfter(
      clock,
      LONGEST_WAIT_MS,
      Promise.any(good).catch(() => latest),
    );
  }
}
