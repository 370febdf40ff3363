/*
 * Renders a model card over a fake model store and presses its button three times, to show that a
 * quick second press is ignored and a later one cancels. The store changes state at once, so the
 * button's name changes between the presses.
 */
import { configureStore } from "@reduxjs/toolkit";
import { fireEvent, render, screen } from "@testing-library/react";
import { Provider } from "react-redux";
import { afterEach, expect, it, vi } from "vitest";
import { rootReducer } from "#/core/sections";
import { offlineModels } from "#/offline/catalogue/offlineModels";
import type { KeptModel, ModelStatus } from "#/offline/store/ModelStore";
import { Watched } from "#/platform/Watched";
import { ModelCard } from "./ModelCard";

/**
 * Hoisted because `vi.mock` moves above the imports, where an ordinary constant wouldn't be
 * initialised yet. The test puts its own store in later.
 */
const runtime = vi.hoisted(() => ({ offlineModelStore: {} }));
vi.mock("#/offline/offlineRuntime", () => runtime);

afterEach(() => {
  vi.useRealTimers();
});

const model = offlineModels.find(({ bundled }) => !bundled)!;

it("takes a double press for one, since the next press would cancel the download", () => {
  // Only `Date` is faked: the first two presses happen at the same instant, while real timers keep
  // running.
  vi.useFakeTimers({ toFake: ["Date"] });
  const kept = (state: ModelStatus["state"]): Record<string, KeptModel> => ({
    [model.id]: {
      status: { state, downloadedBytes: 0, totalBytes: 100 },
      leases: 0,
      warmLeases: 0,
      isRemoving: false,
    },
  });
  const models = new Watched(kept("missing"));
  runtime.offlineModelStore = {
    get: models.get,
    subscribe: models.subscribe,
    download: async () => models.set(kept("downloading")),
    cancel: () => models.set(kept("cancelled")),
  };
  render(
    <Provider store={configureStore({ reducer: rootReducer })}>
      <ModelCard model={model} title="Transcriber" canRun onRefused={() => {}} />
    </Provider>,
  );
  const press = (name: string) =>
    fireEvent.click(screen.getByRole("button", { name: `${name}: ${model.name}` }));
  press("Download");
  press("Cancel download");
  vi.advanceTimersByTime(1000);
  // The lookup throws if no button has this name, so it also shows that the second press left the
  // download running.
  press("Cancel download");
  expect(screen.getByText(/Download cancelled/)).toBeTruthy();
});
