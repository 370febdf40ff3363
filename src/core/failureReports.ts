import { showOwnNotice } from "#/texts/ownTexts";
import { userProblems } from "./savedState/problems";
import { FirebaseCrashlyticsLogger } from "#/services/telemetry/FirebaseCrashlyticsLogger";

/** Leaves out a parser's message, which quotes what it read: it may hold a patient's words. */
function describe(error: unknown): string {
  if (error instanceof SyntaxError) return error.name;
  return error instanceof Error ? `${error.name}: ${error.message}` : typeof error;
}

export const reportWorkerFailure = (error: unknown, workerName: string) =>
  FirebaseCrashlyticsLogger.logAppError("WORKFLOW_FAILED", workerName, describe(error));

export function reportSavedStateProblem(problem: string, error?: unknown): void {
  FirebaseCrashlyticsLogger.logAppError(
    "SAVED_STATE_PROBLEM",
    problem,
    error ? describe(error) : undefined,
  );
  if (Object.values(userProblems).includes(problem)) showOwnNotice("notSavedYet");
}

export const reportDrawingFailure = (error: unknown) =>
  FirebaseCrashlyticsLogger.logAppError(
    "DRAWING_FAILED",
    "A screen could not be drawn",
    describe(error),
  );

export const reportMissingFolders = (error: unknown) =>
  FirebaseCrashlyticsLogger.logAppError(
    "FOLDERS_MISSING",
    "The app's folders could not be made",
    describe(error),
  );
