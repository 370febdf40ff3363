// @vitest-environment jsdom
import { expect, it, vi } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { signOut } from "#/state/signOut";
import { getSheetCallbacks } from "./sheetCallbacks";
import {
  closeAddNewPlaylistBottomSheet,
  closePlaylistActionsBottomSheet,
  openAddNewPlaylistBottomSheet,
  openGenderPickerBottomSheet,
  openPlaylistActionsBottomSheet,
  openUserManagementActionsBottomSheet,
  setAppFinishedLoading,
  setLibraryManagement,
} from "./uiSection";

const { store } = createAppStore();
const ui = () => store.getState().ui;

it("keeps a sheet's arguments until it closes", () => {
  store.dispatch(openAddNewPlaylistBottomSheet());
  expect(ui().addNewPlaylistBottomSheet).toEqual({ visible: true, isClinicPlaylist: false });
  store.dispatch(openAddNewPlaylistBottomSheet({ phraseId: 3, chooseDestination: true }));
  store.dispatch(closeAddNewPlaylistBottomSheet());
  expect(ui().addNewPlaylistBottomSheet).not.toHaveProperty("chooseDestination");

  store.dispatch(openPlaylistActionsBottomSheet({ playlistId: 3, accessCustomizeOrder: true }));
  expect(ui().playlistActionsBottomSheet).toMatchObject({ visible: true, playlistId: 3 });
  store.dispatch(closePlaylistActionsBottomSheet());
  expect(Object.keys(ui().playlistActionsBottomSheet)).toEqual(["visible", "accessCustomizeOrder"]);

  const onCancel = vi.fn();
  const payload = {
    languageToChange: "target",
    newLanguageCode: "ar-SA",
    onLanguageChanged: vi.fn(),
    onCancel,
  } as const;
  store.dispatch(openGenderPickerBottomSheet({ ...payload, extra: 1 } as typeof payload));
  expect(ui().genderPickerBottomSheet).toEqual({
    languageToChange: "target",
    newLanguageCode: "ar-SA",
    visible: true,
  });
  getSheetCallbacks("genderPickerBottomSheet").onCancel?.();
  expect(onCancel).toHaveBeenCalledOnce();

  const user = { email: "nurse@example.org" };
  store.dispatch(
    openUserManagementActionsBottomSheet({ user, clinicId: 1, onActionPress: onCancel }),
  );
  expect(ui().userManagementActionsBottomSheet).toMatchObject({ visible: true, user, clinicId: 1 });
});

it("counts running library fetches, never below zero", () => {
  const count = (...actions: string[]) => {
    for (const action of actions) store.dispatch({ type: `account/${action}` });
    return ui().pendingYourLibraryRequests;
  };
  expect(count("fetchYourLibraryItemsFinished")).toBe(0);
  expect(
    count("fetchYourLibraryItems", "fetchYourLibraryItems", "fetchYourLibraryItemsFinished"),
  ).toBe(1);
});

it("merges changes of the library's sorting state", () => {
  store.dispatch(setLibraryManagement({ sortingYourLibraryActive: true }));
  store.dispatch(setLibraryManagement({ sortingClinicPlaylistsActive: true }));
  expect(ui().libraryManagement).toEqual({
    sortingYourLibraryActive: true,
    sortingClinicPlaylistsActive: true,
  });
});

it("closes all sheets at a sign-out, but doesn't return to the splash screen", () => {
  store.dispatch(setAppFinishedLoading());
  store.dispatch(openPlaylistActionsBottomSheet({ playlistId: 3 }));
  store.dispatch(signOut());
  expect(ui().playlistActionsBottomSheet.visible).toBe(false);
  expect(ui().appFinishedLoading).toBe(true);
});
