/*
 * Checks that `BottomSheets` shows a sheet once its flag in the store is set, and that a failed
 * load is answered like a cancel. `start` builds a store with the real reducer and renders the
 * sheets it is given as loaders. The tests then dispatch actions and look at the page, the store
 * and the dialog queue.
 */
import { configureStore } from "@reduxjs/toolkit";
import { act, render, screen } from "@testing-library/react";
import { Text } from "react-native";
import { Provider } from "react-redux";
import { expect, it, vi } from "vitest";
import { rootReducer } from "#/core/sections";
import { publishStore } from "#/state/storeHandle";
import { openGenderPickerBottomSheet, setLibraryOptionsSection } from "#/state/uiSection";
import { dialogQueue } from "#/platform/dialog/dialogQueue";
import { BottomSheets } from "./BottomSheets";

/**
 * Shared by the cases below, which is why they clear its count first.
 */
const onCancel = vi.fn();
const openGenderPicker = openGenderPickerBottomSheet({
  languageToChange: "user",
  newLanguageCode: "ar-SY",
  onLanguageChanged() {},
  onCancel,
});

function start(views: Parameters<typeof BottomSheets>[0]["sheets"]) {
  const store = configureStore({
    reducer: rootReducer,
    // The picker's action carries functions, which the check for serializable values would
    // complain about.
    middleware: (getDefault) => getDefault({ serializableCheck: false, immutableCheck: false }),
  });
  // Giving up on a sheet dispatches through the published store, not through the provider, so both
  // must be the same one.
  publishStore(store as unknown as Parameters<typeof publishStore>[0]);
  render(
    <Provider store={store}>
      <BottomSheets sheets={views} />
    </Provider>,
  );
  return store;
}

it("shows the open sheets, the later one of the table on top", async () => {
  const store = start({
    LibraryOptionsBottomSheet: () => Promise.resolve(() => <Text>sheet options</Text>),
    GenderPicker: () => Promise.resolve(() => <Text>sheet gender</Text>),
  });
  expect(screen.queryAllByText(/sheet/)).toEqual([]);
  // The async `act` lets the loaders' promises settle before the page is read.
  await act(async () => {
    store.dispatch(setLibraryOptionsSection("clinic"));
    store.dispatch(openGenderPicker);
  });
  const shown = screen.getAllByText(/sheet/).map((sheet) => sheet.textContent);
  // The options were opened first and still come last: neither the order of opening nor that of
  // the loaders counts.
  expect(shown).toEqual(["sheet gender", "sheet options"]);
  act(() => void store.dispatch(setLibraryOptionsSection(undefined)));
  expect(screen.queryByText("sheet options")).toBeNull();
});

it.each([
  ["can't be loaded", () => Promise.reject(new Error("no connection"))],
  ["never comes", () => new Promise(() => {})],
])("tells who asked when a sheet %s, and tries again the next time", async (_case, answer) => {
  onCancel.mockClear();
  const load = vi
    .fn()
    .mockImplementationOnce(answer)
    .mockResolvedValue(() => <Text>sheet gender</Text>);
  const store = start({ GenderPicker: load });
  // Must come before the sheet opens, so that timers started by the waiting view are fake ones.
  vi.useFakeTimers();
  act(() => void store.dispatch(openGenderPicker));
  // A rejected load gives up by itself. One that never settles depends on the waiting view to
  // cancel within this time.
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  vi.useRealTimers();
  await vi.waitFor(() => expect(dialogQueue.current()?.title).toBe("Important"));
  // The queue outlives a test, so the dialog must not stay for the next case.
  dialogQueue.close(dialogQueue.current()!.id);
  expect(store.getState().ui.genderPickerBottomSheet.visible).toBe(false);
  expect(onCancel).toHaveBeenCalledOnce();

  // The failed try left no view behind, so opening again calls the loader a second time, which now
  // answers.
  act(() => void store.dispatch(openGenderPicker));
  expect(await screen.findByText("sheet gender")).toBeTruthy();
});
