/** Its message is a code that begins with "offline_" and has a text for the user. */
export class LinguisticExecutionError extends Error {
  override name = "LinguisticExecutionError";
}

/** The code where there is one. Any other failure is told in general words. */
export const executionFailure = (error: unknown): string | undefined =>
  error instanceof LinguisticExecutionError ? error.message : undefined;
