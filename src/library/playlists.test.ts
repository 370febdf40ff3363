// @vitest-environment jsdom
import { configureStore } from "@reduxjs/toolkit";
import createSagaMiddleware from "redux-saga";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { AppStore } from "#/state/RootState";
import { rootReducer } from "#/core/sections";
import {
  selectYourLibraryItemsRaw,
  setCurrentClinic,
  setUserInfo,
} from "#/organization/accountSection";
import type { Clinic, Playlist, UserInfo } from "#/services/records";
import { signOut } from "#/state/signOut";
import { publishStore } from "#/state/storeHandle";
import { holdRequests, settle } from "#/testing/heldRequests";
import { savePlaylist } from "./editor/savePlaylist";
import { storePlaylistChange } from "./playlistChanges";
import { savePlaylistIcon } from "./playlistIcons";
import { togglePhraseInPlaylist } from "./playlistPhrases";
import { playlistsSaga } from "./playlistsSaga";
import {
  fetchClinicPlaylists,
  fetchPersonalPlaylists,
  selectClinicPlaylists,
  selectPlaylistById,
  setClinicPlaylists,
  setPersonalPlaylists,
} from "./playlistsSection";
import { starContentGroup } from "./starring";

let backend: ReturnType<typeof holdRequests>;

const playlist = (id: number, ...labels: number[]): Playlist => ({
  id,
  name: `List ${id}`,
  labels,
});

function createStore() {
  const sagas = createSagaMiddleware();
  const made = configureStore({
    reducer: rootReducer,
    middleware: (getDefault) => getDefault({ serializableCheck: false }).concat(sagas),
  });
  const task = sagas.run(playlistsSaga);
  publishStore(made as unknown as AppStore);
  return { ...made, stop: () => task.cancel() };
}

let store: ReturnType<typeof createStore>;
beforeEach(() => {
  backend = holdRequests();
  store = createStore();
});
afterEach(() => {
  // Requests without a response belong to the old session.
  store.dispatch(signOut());
  store.stop();
});

const labelsOf = (id: number) => selectPlaylistById(store.getState(), id)?.playlist.labels;

it("reverts a refused change only for its own phrase, at the former place", async () => {
  store.dispatch(setPersonalPlaylists([playlist(1, 10, 11, 12)]));
  const removed = togglePhraseInPlaylist(1, 11)!;
  const added = togglePhraseInPlaylist(1, 13)!;
  expect(togglePhraseInPlaylist(1, 11)).toBeUndefined();
  expect(labelsOf(1)).toEqual([10, 12, 13]);
  const [removal, addition] = await backend.hold(2);
  await addition!.answer({ body: {} });
  await removal!.answer({ status: 403 });
  expect([await removed.isSaved, await added.isSaved]).toEqual([false, true]);
  expect(labelsOf(1)).toEqual([10, 11, 12, 13]);
});

it("repeats a change if its response was lost", async () => {
  store.dispatch(setPersonalPlaylists([playlist(1, 10)]));
  const change = togglePhraseInPlaylist(1, 11)!;
  await (await backend.hold(1))[0]!.answer("no connection");
  await (await backend.hold(2))[1]!.answer({ body: playlist(1, 10, 11) });
  expect(await change.isSaved).toBe(true);
  expect(labelsOf(1)).toEqual([10, 11]);
});

it("lets only users with the right edit a clinic's playlist", () => {
  store.dispatch(setCurrentClinic({ id: 5, role: "AppUser" } as Clinic));
  store.dispatch(setClinicPlaylists([playlist(2, 10)]));
  expect(togglePhraseInPlaylist(2, 11)).toBeUndefined();
  expect(backend.requests).toEqual([]);
});

it("ignores late responses of an older fetch, for another clinic or a former user", async () => {
  store.dispatch(fetchPersonalPlaylists());
  store.dispatch(fetchPersonalPlaylists());
  await settle();
  const [older, newer] = await backend.hold(2);
  await newer!.answer({ body: [playlist(1, 2)] });
  await older!.answer({ body: [playlist(1, 1)] });
  expect(labelsOf(1)).toEqual([2]);

  store.dispatch(setCurrentClinic({ id: 6 } as Clinic));
  store.dispatch(fetchClinicPlaylists(5));
  store.dispatch(fetchPersonalPlaylists());
  await settle();
  expect(backend.count("clinic/5")).toBe(0);
  store.dispatch(signOut());
  await (await backend.newest()).answer({ body: [playlist(7)] });
  expect(selectPlaylistById(store.getState(), 7)).toBeUndefined();
});

it("doesn't add a late response to the next user's library", async () => {
  store.dispatch(setUserInfo({ id: "Bo" } as UserInfo));
  const starring = starContentGroup(12, "contextMenu");
  const request = await backend.newest();
  store.dispatch(signOut());
  store.dispatch(setUserInfo({ id: "Ann" } as UserInfo));
  await request.answer({ body: { id: 3, contentGroupId: 12 } });
  await starring;
  expect(selectYourLibraryItemsRaw(store.getState())).toEqual([]);
});

it("fetches again if a playlist was changed during the fetch", async () => {
  store.dispatch(setPersonalPlaylists([playlist(1, 10)]));
  store.dispatch(fetchPersonalPlaylists());
  await settle();
  togglePhraseInPlaylist(1, 11);
  await (await backend.hold(1))[0]!.answer({ body: [playlist(1, 10)] });
  expect(labelsOf(1)).toEqual([10, 11]);
  await (await backend.newest()).answer({ body: [playlist(1, 10, 11)] });
  expect(store.getState().entities.playlists.isFetchingPersonalPlaylists).toBe(false);
});

it("keeps an added phrase that a concurrent fetch doesn't contain yet", async () => {
  store.dispatch(setPersonalPlaylists([playlist(3, 10)]));
  const change = togglePhraseInPlaylist(3, 15)!;
  store.dispatch(fetchPersonalPlaylists());
  await settle();
  const [addition, reading] = await backend.hold(2);
  await reading!.answer({ body: [playlist(3, 10, 12)] });
  expect(labelsOf(3)).toEqual([10, 12, 15]);
  store.dispatch(fetchPersonalPlaylists());
  await settle();
  const old = await backend.newest();
  await addition!.answer({ body: {} });
  await change.isSaved;
  await old.answer({ body: [playlist(3, 10, 12)] });
  expect(labelsOf(3)).toEqual([10, 12, 15]);
  await (await backend.newest()).answer({ body: [playlist(3, 10, 12, 15)] });
  expect(labelsOf(3)).toEqual([10, 12, 15]);
});

it("drops a playlist that was removed elsewhere", async () => {
  store.dispatch(setPersonalPlaylists([playlist(3, 10), playlist(2)]));
  const change = togglePhraseInPlaylist(3, 15)!;
  await (await backend.hold(1))[0]!.answer({ status: 404 });
  expect(await change.isSaved).toBe(false);
  expect([labelsOf(3), labelsOf(2)]).toEqual([undefined, []]);
});

it("distinguishes a removed playlist from a removed icon", async () => {
  store.dispatch(setPersonalPlaylists([playlist(3, 10)]));
  const icon = { id: 1, url: "heart", displayName: "Heart" };
  for (const [there, outcome] of [
    [[playlist(3, 10)], "failed"],
    [[], "gone"],
  ]) {
    const saving = savePlaylistIcon({ playlistId: 3 }, icon);
    await (await backend.newest()).answer({ status: 404 });
    await (await backend.newest()).answer({ body: there });
    expect(await saving).toBe(outcome);
  }
});

it("saves an edited playlist together with its changes by colleagues", async () => {
  // 90 doesn't exist in the editor's language, 11 was removed there, and 12 and 13 by colleagues, who added 14.
  const saving = savePlaylist(
    { playlistId: 4 },
    { name: "Night", labels: [12, 90, 13, 10], removedIds: [11] },
  );
  await (await backend.newest()).answer({ body: [playlist(4, 10, 90, 11, 14)] });
  const content = await backend.newest();
  expect(content.body).toEqual({ name: "Night", labels: [90, 10, 14] });
  await content.answer({ body: playlist(4, 90, 10, 14) });
  expect(await saving).toBe("saved");
});

it("stores a new playlist only for its own clinic", async () => {
  store.dispatch(setCurrentClinic({ id: 6, role: "Admin" } as Clinic));
  store.dispatch(setClinicPlaylists([playlist(1)], 6));
  storePlaylistChange({ playlistId: 9, clinicId: 5, change: () => playlist(9) });
  expect(selectClinicPlaylists(store.getState())).toHaveLength(1);
  storePlaylistChange({ playlistId: 9, clinicId: 6, change: () => playlist(9) });
  expect(selectClinicPlaylists(store.getState())).toHaveLength(2);
});

it("repeats failed fetches by itself", async () => {
  vi.useFakeTimers();
  store.dispatch(fetchPersonalPlaylists());
  await vi.advanceTimersByTimeAsync(0);
  await (await backend.hold(1))[0]!.answer({ status: 500 });
  await vi.advanceTimersByTimeAsync(3000);
  await (await backend.hold(2))[1]!.answer({ body: [playlist(1, 10)] });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(labelsOf(1)).toEqual([10]);
  expect(backend.requests).toHaveLength(2);
  vi.useRealTimers();
});

it("never shows a clinic's playlists for another clinic, even if that one's can't be fetched", async () => {
  const goTo = async (id: number) => {
    store.dispatch(setCurrentClinic({ id, role: "Admin" } as Clinic));
    store.dispatch(fetchClinicPlaylists(id));
    await settle();
  };
  const shown = () => selectClinicPlaylists(store.getState()).map(({ id }) => id);
  await goTo(5);
  await (await backend.newest()).answer({ body: [playlist(1)] });
  expect(shown()).toEqual([1]);

  await goTo(6);
  expect(shown()).toEqual([]);
  await (await backend.newest()).answer({ status: 500 });
  expect([shown(), selectPlaylistById(store.getState(), 1)]).toEqual([[], undefined]);
  // Another clinic with equal playlists.
  await goTo(7);
  await (await backend.newest()).answer({ body: [playlist(1)] });
  expect(shown()).toEqual([1]);
  store.dispatch(setCurrentClinic(null));
  expect(shown()).toEqual([]);
});
