// @vitest-environment jsdom
import { configureStore } from "@reduxjs/toolkit";
import { afterEach, beforeEach, expect, it } from "vitest";
import type { AppStore } from "#/state/RootState";
import { rootReducer } from "#/core/sections";
import type { ContentHighlight } from "#/services/records";
import { setUserLocale } from "#/state/settingsSection";
import { holdRequests, settle } from "#/testing/heldRequests";
import {
  fetchContentHighlights,
  selectContentHighlightsRaw,
  setContentHighlights,
} from "../contentHighlightSection";
import { OlderHighlights, type OlderHighlightsProgress } from "./OlderHighlights";

let backend: ReturnType<typeof holdRequests>;

const published = (id: number, day: string): ContentHighlight => ({
  id,
  publishDate: `${day}T12:00:00`,
  contentType: "Language",
  language: { id, name: `Language ${id}` },
});

let store: AppStore;
let older: OlderHighlights;
let progress: OlderHighlightsProgress;
const ids = () => selectContentHighlightsRaw(store.getState()).map(({ id }) => id);
/** The requested periods. */
const windows = () =>
  backend.requests.map((path) => {
    const query = new URL(path, "http://backend").searchParams;
    return [query.get("startDate"), query.get("endDate")];
  });

beforeEach(() => {
  backend = holdRequests();
  store = configureStore({ reducer: rootReducer }) as unknown as AppStore;
  store.dispatch(setUserLocale({ newCulture: "en-US" }));
  store.dispatch(
    setContentHighlights({
      contentHighlights: [published(1, "2026-06-01")],
      startDate: new Date(2026, 4, 11, 9).toString(),
    }),
  );
  progress = { isLoading: false, hasError: false };
  older = new OlderHighlights(store, (news) => {
    progress = news;
  });
});
afterEach(() => older.restart());

it("fetches one period after the other, and after an empty one all the rest", async () => {
  void older.loadMore();
  void older.loadMore();
  await backend.answer("contenthighlight", { body: [published(2, "2026-03-01")] });
  void older.loadMore();
  await backend.answer("contenthighlight", { body: [] });
  await backend.answer("contenthighlight", {
    body: [published(4, "2024-01-01"), published(3, "2025-01-01")],
  });
  await older.loadMore();
  expect(windows()).toEqual([
    ["2026-01-31", "2026-05-11"],
    ["2025-10-23", "2026-01-31"],
    [null, "2026-01-31"],
  ]);
  expect(ids()).toEqual([1, 2, 3, 4]);
});

it("fetches the same period again after a failure, but only on request", async () => {
  void older.loadMore();
  await backend.answer("contenthighlight", { status: 500 });
  expect(progress).toEqual({ isLoading: false, hasError: true });
  await older.loadMore();
  expect(windows()).toHaveLength(1);
  void older.retry();
  expect(progress).toEqual({ isLoading: true, hasError: false });
  await backend.answer("contenthighlight", { body: [published(2, "2026-03-01")] });
  expect(windows()[1]).toEqual(windows()[0]);
  expect(ids()).toEqual([1, 2]);
});

const overtaking: Record<string, () => void> = {
  "another language": () => store.dispatch(setUserLocale({ newCulture: "es-ES" })),
  "a newer window": () => store.dispatch(fetchContentHighlights({ cultureCode: "en-US" })),
  "the way back": () => older.restart(),
};
it.each(Object.keys(overtaking))("drops what %s has overtaken, failures too", async (by) => {
  const news = { body: [published(2, "2026-03-01")] };
  const isFailure = by === "another language";
  void older.loadMore();
  await settle();
  overtaking[by]!();
  await backend.answer("contenthighlight", isFailure ? { status: 500 } : news);
  expect(ids()).toEqual([1]);
  expect(progress).toEqual({ isLoading: false, hasError: false });
});
