import { beforeEach, expect, it, vi } from "vitest";
import { publishModelLoading } from "#/testing/publishModelLoading";
import { Watched } from "#/platform/Watched";
import { createOfflineRegistry } from "../adapters/offlineAdapters";
import { offlineModels } from "../catalogue/offlineModels";
import { ScriptedInference } from "../inference/ScriptedInference";
import type { ModelStore } from "../store/ModelStore";
import { ModelWarmup } from "./ModelWarmup";

/**
 * `vi.mock` is moved above the imports, so its factory can't use an ordinary constant of this
 * file. The hoisted object exists by then, and its property is filled in before each test.
 */
const module = vi.hoisted(() => ({ inference: null as unknown }));
vi.mock("#/platform/inference", () => module);
publishModelLoading();

let scripted: ScriptedInference;
beforeEach(() => {
  scripted = new ScriptedInference();
  module.inference = scripted;
});

const ear = "parakeet-tdt-v3-litert";

/** Only these models are installed. */
function begin(...installed: string[]) {
  // Setting this list notifies the subscribers, as the real store does when a download ends, and
  // `status` reads the list anew at each call. A test can thus install a model in the middle of a
  // run.
  const models = new Watched(installed);
  // The cast allows a store with just these members. If the warmup starts to use another one, it
  // has to be added here, or the call fails at run time.
  const store = {
    catalogue: offlineModels,
    subscribe: models.subscribe,
    status: ({ id }: { id: string }) => ({
      state: models.get().includes(id) ? "installed" : "missing",
    }),
    isRemoving: () => false,
    refresh: async () => {},
    acquire: async (ids: string[]) => ({
      files: Object.fromEntries(ids.map((id) => [`${id}/a`, `/${id}/a`])),
      release: () => {},
    }),
  } as unknown as ModelStore;
  const warmup = new ModelWarmup(store, createOfflineRegistry());
  warmup.start(["en-US", "sv-SE"]);
  return { warmup, models };
}

/**
 * A timer runs after the promise callbacks that are already queued, including those they queue in
 * turn. Work that waits for promises alone is therefore done, while work behind a real delay is
 * not.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));
const callsFor = (id: string) => scripted.calls.filter((call) => call.includes(id));

it("loads installed models at once, and others after their installation", async () => {
  const { warmup, models } = begin("small100-int8-litert");
  await settle();
  // The language identification model is opened although `begin` wasn't given it, so its loading
  // doesn't depend on the list of installed models. The speech model is missing from the log
  // because it isn't installed yet.
  expect(scripted.calls).toEqual([
    "open small100-int8-litert",
    "open mlkit-language-id-v1",
    "small100-int8-litert 1 prepare",
    "small100-int8-litert 1 prepare",
  ]);
  models.set([...models.get(), ear]);
  await settle();
  // Skips the four calls checked above. Opening one of the earlier models again would show up here
  // and fail the test.
  expect(scripted.calls.slice(4)).toEqual([`open ${ear}`]);
  await warmup.stop();
  // Two models were opened at the start and one after its installation, so three must be closed.
  expect(scripted.calls.filter((call) => call.startsWith("close"))).toHaveLength(3);
});

it("never loads a model twice when the user leaves the lab and returns", async () => {
  const { warmup } = begin(ear);
  await settle();
  // Not awaited on purpose: the new start has to arrive while the stop is still under way.
  void warmup.stop();
  warmup.start(["en-US", "sv-SE"]);
  await settle();
  // The close must come between the two opens, so that two copies of the model are never held at
  // once.
  expect(callsFor(ear)).toEqual([`open ${ear}`, expect.stringContaining("close"), `open ${ear}`]);
  await warmup.stop();
});

it("reports that a model can't be loaded, and retries on request", async () => {
  scripted.onOpen = () => Promise.reject(new Error("offline_modelLoadFailed"));
  const { warmup } = begin(ear);
  await settle();
  expect(warmup.state.get()).toEqual({ hasFailedModels: true, retrying: false });
  scripted.onOpen = () => {};
  const retry = warmup.retryFailedModels();
  // A second request during a running retry must not open the model again. The log at the end
  // proves it: one open for the failed load and one for the retry, where a third would come from
  // this call.
  void warmup.retryFailedModels();
  expect(warmup.state.get().retrying).toBe(true);
  await retry;
  await settle();
  expect(warmup.state.get()).toEqual({ hasFailedModels: false, retrying: false });
  expect(callsFor(ear)).toEqual([`open ${ear}`, `open ${ear}`]);
  await warmup.stop();
});
