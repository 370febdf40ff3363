/*
 * Carries an error status and body out of nested code by throwing, so that a failed check or
 * lookup can end a request without passing a result back.
 */
import type { ErrorFeedbackKey } from "../../src/services/records";

/** Ends a request with an error status. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: unknown = {},
  ) {
    super(`Refused with ${status}`);
  }

  static because(status: number, errorFeedbackKey: ErrorFeedbackKey): Refusal {
    return new Refusal(status, { errorFeedbackKey });
  }
}

export function found<Item>(item: Item | undefined): Item {
  if (item === undefined) throw new Refusal(404);
  return item;
}
