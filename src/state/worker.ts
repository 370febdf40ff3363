import type { SagaIterator } from "redux-saga";

type FailureReporter = (error: unknown, workerName: string) => void;

let reportFailure: FailureReporter = (error, workerName) =>
  console.error(`Workflow ${workerName} failed`, error);

/** The core sets the crash logger, which this lower floor can't import. */
export function setWorkerFailureReporter(reporter: FailureReporter): void {
  reportFailure = reporter;
}

/** Wraps a saga's worker, so that a failure is reported instead of ending the saga. */
export function safely<Args extends unknown[]>(
  worker: (...args: Args) => SagaIterator<unknown>,
): (...args: Args) => SagaIterator<void> {
  return function* safeWorker(...args: Args) {
    try {
      yield* worker(...args);
    } catch (error) {
      reportFailure(error, worker.name || "unnamed");
    }
  };
}
