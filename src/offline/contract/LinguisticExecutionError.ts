/** Its message is a code that begins with "offline_" and has a text for the user. */
export class LinguisticExecutionError extends Error {
  override name = "LinguisticExecutionError";
}

/** The code where there is one. Any other failure is told in general words. */
export const executionFailure = (error: unknown): string | undefined =>
  error instanceof LinguisticExecutionError ? error.message : undefined;

/** What users can do something about. Where a failure names two of them, the first counts. */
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

/** Reduces any failure on the device to one that has a text. Callers look for a cancellation first. */
export function localExecutionError(failure: unknown): LinguisticExecutionError {
  const message = failure instanceof Error ? failure.message : "";
  const code = codeOf(failure);
  return new LinguisticExecutionError(
    toldFailures.find((told) => told === message || told === code) ?? "offline_processingFailed",
  );
}

/** Native modules put the code beside their message. */
export const codeOf = (failure: unknown): string =>
  typeof failure === "object" && failure !== null && "code" in failure ? String(failure.code) : "";

export const cancelledWork = (): Error => new Error("Linguistic work cancelled");
export const cancelledOnDevice = (): Error => new Error("offline_cancelled");
