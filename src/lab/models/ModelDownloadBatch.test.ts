/*
 * Runs the batch against a scripted store whose downloads stay pending until a test ends them.
 * Each test starts a batch, moves the store on step by step and compares the published progress
 * with what the store was asked to do.
 */
import { beforeEach, expect, it } from "vitest";
import type { OfflineModel } from "#/offline/catalogue/offlineModel";
import type { ModelStatus } from "#/offline/store/ModelStore";
import { Deferred } from "#/platform/scheduling/Deferred";
import { ModelDownloadBatch } from "./ModelDownloadBatch";

/** Downloads end when the test says so. */
function scriptedStore() {
  const catalogue = ["ear", "voice", "words", "shipped"].map(
    (id) => ({ id, bundled: id === "shipped" }) as OfflineModel,
  );
  const states: Record<string, ModelStatus["state"]> = {};
  const running = new Map<string, Deferred>();
  // The state is written before the promise resolves, because the batch reads the status as soon
  // as its wait is over. The returned timeout lets pending promise callbacks run first, so after
  // `await end(...)` the batch has already reached its next model.
  const end = (id: string, state: ModelStatus["state"]) => {
    states[id] = state;
    running.get(id)?.resolve();
    running.delete(id);
    return new Promise((resolve) => setTimeout(resolve, 0));
  };
  return {
    catalogue,
    states,
    running,
    end,
    // A model without an entry counts as missing, so at first the three models that aren't bundled
    // can be downloaded.
    status: ({ id }: { id: string }) => ({ state: states[id] ?? "missing" }) as ModelStatus,
    inUse: () => false,
    cancel: (id: string) => void end(id, "cancelled"),
    download: (id: string) => {
      states[id] = "downloading";
      const download = new Deferred();
      running.set(id, download);
      return download.promise;
    },
  };
}

let store: ReturnType<typeof scriptedStore>;
let batch: ModelDownloadBatch;
beforeEach(() => {
  store = scriptedStore();
  batch = new ModelDownloadBatch(store);
});
const active = () => [...store.running.keys()].join();

it("downloads one missing model after the other and counts what failed", async () => {
  const done = batch.download();
  // A second call during a run returns at once, so "ear" remains the only active download.
  void batch.download();
  expect(active()).toBe("ear");
  await store.end("ear", "installed");
  expect(active()).toBe("voice");
  // Started from its own button before its turn.
  void store.download("words");
  await store.end("voice", "failed");
  await done;
  // "words" was already downloading at its turn, so the batch skips it but still counts it: one
  // installed, one failed and one skipped make three.
  expect(batch.progress.get()).toEqual({ completed: 3, total: 3, failed: 1, running: false });
  await store.end("words", "installed");
  const next = batch.download();
  // Only "voice" is left, since a failed model may be tried again.
  expect(batch.progress.get()).toEqual({ completed: 0, total: 1, failed: 0, running: true });
  await store.end("voice", "installed");
  await next;
  await batch.download();
  // With nothing to download the batch returns before publishing, so the earlier total of 1
  // stands.
  expect(batch.progress.get()?.total).toBe(1);
});

it("stops at the model that is under way when it is cancelled", async () => {
  const done = batch.download();
  await store.end("ear", "installed");
  batch.cancel();
  await done;
  // The cancelled "voice" counts neither as completed nor as failed, and "words" is never started,
  // hence its undefined state.
  expect(batch.progress.get()).toEqual({ completed: 1, total: 3, failed: 0, running: false });
  expect([store.states.voice, store.states.words]).toEqual(["cancelled", undefined]);
});

it("ends with its screen and tells nothing more", async () => {
  const done = batch.download();
  batch.leave();
  await done;
  // Leaving drops the run, so whatever the old loop still tells is ignored.
  expect(batch.progress.get()).toBeUndefined();
  expect(store.states.ear).toBe("cancelled");
  void batch.download();
  // The batch can be used again after `leave`, and a cancelled model counts as downloadable.
  expect(active()).toBe("ear");
});
