import { clock, orNothingAfter } from "#/platform/scheduling/clock";
import type { Answer } from "#/services/askBackend";

/** With the moments before and after it, nobody waits for more than ten seconds. */
const LONGEST_WAIT_MS = 8000;

/** What the backend is asked about a recording, while its speaker waits. */
export class RecordingQuestion<T> {
  readonly #asked: Promise<Answer<T>>[] = [];

  constructor(private readonly send: () => Promise<Answer<T>>) {}

  /**
   * Gives the answer, or nothing when it takes too long. Asked again, it also takes the late answer to an earlier
   * try: a long recording needs its time on a slow line.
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
