/** The message is a code, such as "offline_storageFull", which has a text for the user. */
export class LinguisticExecutionError extends Error {
  override name = "LinguisticExecutionError";
}

/** The failure's code. Undefined for errors of other kinds, which have only a general text. */
export const executionFailure = (error: unknown): string | undefined =>
  error instanceof LinguisticExecutionError ? error.message : undefined;

/** Codes with a text of their own. If a failure has two of them, the first one counts. */
const toldFailures = [
  "offline_runtimeUnavailable",
  "offline_requiresIOS18",
  "offline_modelIncompatible",
  "offline_tokenizerFailed",
  "offline_inputTooLarge",
  "offline_outputTooLarge",
  "offline_modelLoadFailed",
  "offline_modelsRequired",
  "offline_integrityFailed",
  "offline_languageUnsupported",
  "offline_processingTooSlow",
  "offline_storageFull",
];

/** Turns any failure on the device into one that has a text. Callers handle cancellations before. */
export function localExecutionError(failure: unknown): LinguisticExecutionError {
  const message = failure instanceof Error ? failure.message : "";
  const code = codeOf(failure);
  return new LinguisticExecutionError(
    toldFailures.find((told) => told === message || told === code) ?? "offline_processingFailed",
  );
}

/** Errors of native modules have a `code` beside the message. */
export const codeOf = (failure: unknown): string =>
  typeof failure === "object" && failure !== null && "code" in failure ? String(failure.code) : "";

export const cancelledWork = (): Error => new Error("Linguistic work cancelled");
export const cancelledOnDevice = (): Error => new Error("offline_cancelled");
