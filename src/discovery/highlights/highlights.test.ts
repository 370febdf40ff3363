// @vitest-environment jsdom
import { configureStore } from "@reduxjs/toolkit";
import createSagaMiddleware from "redux-saga";
import { beforeEach, describe, expect, it } from "vitest";
import type { AppStore } from "#/state/RootState";
import { rootReducer } from "#/core/sections";
import type { ContentGroup, ContentHighlight } from "#/services/records";
import { publishStore } from "#/state/storeHandle";
import { setNormalizedContentGroups } from "#/texts/contentGroupsSection";
import { setPublicPackages } from "#/texts/neighbourRequests";
import { phrase } from "#/testing/contentStore";
import { holdRequests, settle } from "#/testing/heldRequests";
import { setTranslations } from "#/texts/translationsSection";
import { fetchContentHighlights, setContentHighlights } from "../contentHighlightSection";
import { findNewContent } from "./ContentHighlightDataHandler";
import { contentHighlightsSaga } from "./contentHighlightsSaga";
import { getPublishedDay } from "./publishedDay";
import { selectContentHighlights, selectLatestContentHighlights } from "./visibleHighlights";

let backend: ReturnType<typeof holdRequests>;

const at = (id: number, more: Partial<ContentHighlight>): ContentHighlight => ({
  id,
  publishDate: `2026-03-${String(id).padStart(2, "0")}T12:00:00`,
  contentType: "Language",
  ...more,
});
const ofGroup = (id: number, groupId: number, type: ContentGroup["type"]) =>
  at(id, { contentType: "ContentGroup", contentGroup: { id: groupId, name: "Group", type } });
const ofPhrases = (id: number, ...labelIds: number[]) =>
  at(id, {
    contentType: "Phrases",
    phrases: labelIds.map((labelId) => ({ labelId, areaIds: [], translation: "" })),
  });
const german = at(7, { language: { id: 1, name: "German" } });

let store: AppStore;
beforeEach(() => {
  backend = holdRequests();
  const sagas = createSagaMiddleware();
  store = configureStore({
    reducer: rootReducer,
    middleware: (getDefault) => getDefault({ serializableCheck: false }).concat(sagas),
  }) as unknown as AppStore;
  publishStore(store);
  sagas.run(contentHighlightsSaga);
  store.dispatch(setPublicPackages([{ name: "md", isDefaultSelected: true }]));
});

const idsOf = (highlights: ContentHighlight[]) => highlights.map(({ id }) => id);

it("shows only highlights with visible content, and the newest two as cards", () => {
  const group = (id: number, type: ContentGroup["type"]) => ({
    id,
    type,
    displayName: "Group",
    sections: [],
  });
  store.dispatch(
    setNormalizedContentGroups({
      normalizedContentGroups: { 11: group(11, "Area"), 12: group(12, "Module") },
    }),
  );
  store.dispatch(
    setTranslations({
      culture: "en-US",
      translations: [phrase(101), phrase(102, { packages: ["kids"] })],
    }),
  );
  store.dispatch(
    setContentHighlights({
      contentHighlights: [
        ofGroup(1, 11, "Area"),
        ofGroup(2, 99, "Area"),
        ofPhrases(3, 101, 102),
        ofPhrases(4, 102),
        ofPhrases(5, 999),
        german,
        at(8, { language: { id: 2, name: "Danish" } }),
        ofGroup(9, 12, "Module"),
      ],
      packageMembershipById: { 7: ["md"], 8: ["kids"] },
      startDate: "",
    }),
  );
  const visible = selectContentHighlights(store.getState());
  expect(idsOf(visible)).toEqual([1, 3, 7, 9]);
  expect(idsOf(selectLatestContentHighlights(store.getState()))).toEqual([7, 3]);
  expect(findNewContent(visible, new Date("2026-03-02T12:00:00"))).toEqual({
    contentGroups: { 12: true },
    phrases: { 101: true, 102: true },
  });
});

describe("a fetch of the highlights", () => {
  const ask = (cultureCode: string) => store.dispatch(fetchContentHighlights({ cultureCode }));
  const shown = () => idsOf(store.getState().contentHighlight.contentHighlights);
  const isFetching = () => store.getState().contentHighlight.isFetching;

  it("keeps the stored ones after a failure", async () => {
    ask("en-US");
    await backend.answer("packages=md", { body: [german] });
    ask("en-US");
    expect(isFetching()).toBe(true);
    await backend.answer("contenthighlight", { status: 500 });
    expect([shown(), isFetching()]).toEqual([[7], false]);
  });

  it("ignores a response that arrives after a newer one", async () => {
    ask("en-US");
    await settle();
    ask("es-ES");
    await backend.answer("es-ES", { body: [german] });
    await backend.answer("en-US", { body: [at(1, { language: { id: 3, name: "Old" } })] });
    expect(shown()).toEqual([7]);
  });
});

it.each([
  ["2026-03-04", "en-US", "4 Mar"],
  ["2025-03-04", "es-ES", "4 mar 2025"],
  ["2026-03-04", "so-SO", "2026-03-04"],
])("writes the day %s in %s as %s", (day, culture, text) =>
  expect(getPublishedDay(`${day}T12:00:00`, culture, new Date("2026-12-01"))).toBe(text),
);
