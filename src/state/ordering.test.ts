import createSagaMiddleware from "redux-saga";
import { takeEvery } from "redux-saga/effects";
import { configureStore } from "@reduxjs/toolkit";
import { expect, it, vi } from "vitest";
import { createLatestOnly } from "./latestOnly";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { safely, setWorkerFailureReporter } from "./worker";

it("runs queued work one after another, also after a failure", async () => {
  const queue = createPromiseQueue();
  const log: string[] = [];
  const task = (name: string) => async () => {
    log.push(`${name} begins`);
    await Promise.resolve();
    log.push(`${name} ends`);
    if (name === "a") throw new Error("a fails");
    return name;
  };
  const first = queue.add(task("a"));
  const second = queue.add(task("b"));
  await expect(first).rejects.toThrow("a fails");
  expect(await second).toBe("b");
  expect(log).toEqual(["a begins", "a ends", "b begins", "b ends"]);
});

it("tells a run that a newer one has taken over", () => {
  const loads = createLatestOnly();
  const isFirstLatest = loads.begin();
  expect(isFirstLatest()).toBe(true);
  const isSecondLatest = loads.begin();
  expect([isFirstLatest(), isSecondLatest()]).toEqual([false, true]);
  loads.cancel();
  expect(isSecondLatest()).toBe(false);
});

it("keeps a watcher alive when its worker fails", () => {
  const report = vi.fn();
  setWorkerFailureReporter(report);
  const worker = vi.fn((action: { type: string; isBroken?: boolean }) => {
    if (action.isBroken) throw new Error("Broken");
  });
  const saga = createSagaMiddleware();
  const store = configureStore({
    reducer: () => null,
    middleware: (getDefault) => getDefault().concat(saga),
  });
  saga.run(function* () {
    yield takeEvery(
      "go",
      // oxlint-disable-next-line require-yield
      safely(function* go(action: { type: string }) {
        worker(action);
      }),
    );
  });
  store.dispatch({ type: "go", isBroken: true });
  store.dispatch({ type: "go" });
  expect(worker).toHaveBeenCalledTimes(2);
  expect(report).toHaveBeenCalledExactlyOnceWith(expect.any(Error), "go");
});
