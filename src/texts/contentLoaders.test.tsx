import { act, render, screen } from "@testing-library/react";
import type { ReactNode } from "react";
import { Provider } from "react-redux";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import {
  setActiveTargetLocale,
  setHasEnteredApp,
  setUserSelectedUserLocale,
} from "#/state/settingsSection";
import { signOut } from "#/state/signOut";
import { beginStartup } from "#/state/startupLimit";
import { fetchAppTexts } from "./appTextsSection";
import { ContentGroupsDataHandler } from "./ContentGroupsDataHandler";
import { fetchContentGroups } from "./contentGroupsSection";
import { fetchLanguages } from "./languagesSection";
import { setPublicPackages } from "./neighbourRequests";
import { getOpenEntitiesAudit } from "./openEntitiesAudit";
import { OpenEntitiesLoader } from "./OpenEntitiesLoader";
import { ProtectedEntitiesLoader } from "./ProtectedEntitiesLoader";
import { createContentStore, phrase } from "#/testing/contentStore";
import { language } from "#/testing/language";
import type { Answer } from "#/testing/scriptedFetch";
import { holdRequests, settle } from "#/testing/heldRequests";
import { fetchTranslations } from "./translationsSection";

let backend: ReturnType<typeof holdRequests>;

let content: ReturnType<typeof createContentStore>;
const show = (view: ReactNode) => render(<Provider store={content.store}>{view}</Provider>);
const answer = (part: string, reply: Answer) => act(() => backend.answer(part, reply));
const count = (type: string) => content.actions.filter((sent) => sent === type).length;

beforeEach(() => {
  beginStartup();
  backend = holdRequests();
  content = createContentStore({ isSignedIn: true });
});
afterEach(async () => {
  content.stop();
  // Lets running requests end before the next test.
  await settle();
});

it("waits at the first start for the announced culture's texts and languages, and fetches each once", async () => {
  content.store.dispatch(setUserSelectedUserLocale(undefined));
  vi.spyOn(navigator, "languages", "get").mockReturnValue(["fr-CA"]);
  show(<OpenEntitiesLoader>in</OpenEntitiesLoader>);
  await backend.hold(4);
  expect(backend.requests).toHaveLength(4);
  await answer("AppText/en-US", { body: [] });
  await answer("Language/list/en-US", { body: [] });
  expect(backend.requests).toHaveLength(4);
  await answer("AppText/fr-CA", { body: [], headers: { "Content-Language": "fr-FR" } });
  expect(screen.queryByText("in")).toBeNull();
  await answer("Language/list/fr-CA", {
    body: [language("fr-FR"), language("es-ES")],
    headers: { "Content-Language": "fr-FR" },
  });
  await screen.findByText("in");
  expect(content.state().settings.userLocale).toBe("fr-FR");
  vi.restoreAllMocks();
});

it("doesn't delay a returning user", () => {
  content.store.dispatch(setHasEnteredApp());
  show(<OpenEntitiesLoader>in</OpenEntitiesLoader>);
  expect(screen.queryByText("in")).not.toBeNull();
  expect(count(fetchAppTexts.type)).toBeGreaterThan(0);
  expect(count(fetchLanguages.type)).toBeGreaterThan(0);
});

it.each([
  ["2026-01-01T01:00:00.000Z", false],
  ["2025-12-31T23:00:00.000Z", true],
  ["yesterday", true],
  [undefined, true],
])("fetches texts stored at %s again at noon: %s", (time, isDue) => {
  const stamps = { appTextsByCulture: { ...(time && { "en-US": time }) }, languagesByCulture: {} };
  const audit = getOpenEntitiesAudit(
    "en-US",
    {
      appTexts: { "en-US": { ok: { name: "ok", text: "OK" } } },
      languages: { "en-US": [language("en-US")] },
      fetchedAt: stamps,
    },
    Date.parse("2026-01-01T12:00:00Z"),
  );
  expect([audit.activeCultureAudit.shouldFetchAppTexts, audit.isBlocking]).toEqual([isDue, false]);
});

it("fetches each part of a user's content again when its languages or packages change", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  show(<ProtectedEntitiesLoader>in</ProtectedEntitiesLoader>);
  const sent = () => [count(fetchContentGroups.type), count(fetchTranslations.type)];
  expect(sent()).toEqual([0, 1]);
  // The packages stay unknown.
  act(() => void vi.advanceTimersByTime(4000));
  vi.useRealTimers();
  expect(sent()).toEqual([1, 1]);
  act(
    () => void content.store.dispatch(setPublicPackages([{ name: "md", isDefaultSelected: true }])),
  );
  expect(sent()).toEqual([2, 1]);
  act(
    () => void content.store.dispatch(setPublicPackages([{ name: "md", isDefaultSelected: true }])),
  );
  expect(sent()).toEqual([2, 1]);
  act(() => void content.store.dispatch(setActiveTargetLocale("es-ES")));
  expect(sent()).toEqual([2, 2]);
  act(() => void content.store.dispatch(signOut()));
  act(() => void content.store.dispatch({ type: "auth/loginSuccess" }));
  expect(sent()).toEqual([3, 4]);
});

it("hides groups without visible phrases once phrases and packages are known", async () => {
  content.store.dispatch({ type: "settings/setUserLocale", payload: { newCulture: "en-US" } });
  content.store.dispatch(setPublicPackages([{ name: "md", isDefaultSelected: true }]));
  content.store.dispatch(fetchContentGroups({ locale: "en-US" }));
  content.store.dispatch(fetchTranslations({ locale: "en-US" }));
  show(<ContentGroupsDataHandler />);
  const group = {
    id: 1,
    type: "Area",
    displayName: "Pain",
    sections: [{ childGroupIds: [], labelIds: [1, 2] }],
  };
  await answer("contentgroup", { body: [group] });
  expect(content.state().entities.contentGroupsState).toMatchObject({
    isDataLoading: false,
    filteredContentGroups: [],
  });
  await answer("phrase/app", {
    body: [phrase(1, { packages: ["md-paid"] }), phrase(2, { packages: ["kids"] })],
  });
  const getGroup = () => content.state().entities.contentGroupsState.normalizedContentGroups[1];
  await vi.waitFor(() => expect(getGroup()?.sections[0]?.labelIds).toEqual([1]));
});
