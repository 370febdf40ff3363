import type { SagaIterator } from "redux-saga";

type FailureReporter = (error: unknown, workerName: string) => void;

let reportFailure: FailureReporter = (error, workerName) =>
  console.error(`Workflow ${workerName} failed`, error);

/** The crash logger stands above this floor, so the core hands it in. */
export function setWorkerFailureReporter(reporter: FailureReporter): void {
  reportFailure = reporter;
}

/** Wraps a saga worker, so that a failure is reported and its watcher lives on. */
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
