import { configureStore } from "@reduxjs/toolkit";
import { beforeEach, expect, it } from "vitest";
import type { AppStore } from "#/state/RootState";
import { publishStore } from "#/state/storeHandle";
import { modelLoading } from "./modelLoading";
import {
  modelLoadingReducer,
  selectModelLoadingError,
  selectModelLoadingState,
} from "./modelLoadingSection";

const store = configureStore({ reducer: { modelLoading: modelLoadingReducer } });
const shown = () => [
  selectModelLoadingState(store.getState(), "ear"),
  selectModelLoadingError(store.getState(), "ear"),
];

beforeEach(() => publishStore(store as unknown as AppStore));

it("tells the state of an adapter's models until the last one is closed", () => {
  expect(shown()).toEqual(["idle", undefined]);
  const first = modelLoading.begin("ear");
  first.ready();
  const second = modelLoading.begin("ear");
  expect(shown()).toEqual(["loading", undefined]);
  second.fail();
  second.ready();
  expect(shown()).toEqual(["failed", "offline_modelLoadFailed"]);
  first.close();
  expect(shown()).toEqual(["failed", "offline_modelLoadFailed"]);
  const third = modelLoading.begin("ear");
  expect(shown()).toEqual(["loading", undefined]);
  third.ready();
  expect(shown()).toEqual(["ready", undefined]);
  third.close();
  expect(store.getState().modelLoading).toEqual({});
});

it.each([
  [Object.assign(new Error("native"), { code: "offline_somethingNew" }), "offline_somethingNew"],
  [Object.assign(new Error("offline_inputTooLarge"), { code: 7 }), "offline_inputTooLarge"],
  [new Error("offline_cancelled"), "offline_processingFailed"],
  ["a text", "offline_processingFailed"],
])("gives a code for %s", (error, code) => {
  modelLoading.begin("ear").fail(error);
  expect(shown()).toEqual(["failed", code]);
});
