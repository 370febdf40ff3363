// @vitest-environment jsdom
import { configureStore } from "@reduxjs/toolkit";
import { beforeEach, expect, it } from "vitest";
import { rootReducer } from "#/core/sections";
import type { AppStore } from "#/state/RootState";
import { publishStore } from "#/state/storeHandle";
import type { Answer } from "#/testing/scriptedFetch";
import { holdRequests } from "#/testing/heldRequests";
import { createPlaylist } from "./playlistCreation";
import { setPersonalPlaylists } from "./playlistsSection";

let backend: ReturnType<typeof holdRequests>;

const night = { name: "Night", labels: [10] };

beforeEach(() => {
  backend = holdRequests();
  const store = configureStore({
    reducer: rootReducer,
    middleware: (getDefault) => getDefault({ serializableCheck: false }),
  });
  publishStore(store as unknown as AppStore);
  // An older playlist with the same name doesn't count as the new one.
  store.dispatch(setPersonalPlaylists([{ id: 1, ...night }]));
});

const answerNext = async (answer: Answer) => {
  const waiting = await backend.hold(1);
  await waiting.shift()!.answer(answer);
};

it("creates one playlist if several attempts lose their response", async () => {
  const first = createPlaylist(night);
  await answerNext("no connection");
  await answerNext("no connection");
  expect(await first).toMatchObject({ ok: false });

  const second = createPlaylist(night);
  await answerNext({
    body: [
      { id: 1, ...night },
      { id: 2, ...night },
    ],
  });
  expect(await second).toMatchObject({ ok: true, value: { id: 2 } });
  expect(backend.waiting).toEqual([]);
});

it.each([
  ["finds one that the backend was slow to make", [{ id: 2, ...night }], 2],
  ["makes one that was never made", [], 3],
])("%s when it is asked again", async (_what, there, id) => {
  const first = createPlaylist(night);
  await answerNext("no connection");
  await answerNext({ body: [] });
  expect(await first).toMatchObject({ ok: false, why: "unreachable" });
  const second = createPlaylist(night);
  await answerNext({ body: there });
  if (there.length === 0) await answerNext({ body: { id: 3, ...night } });
  expect(await second).toMatchObject({ ok: true, value: { id } });
});
