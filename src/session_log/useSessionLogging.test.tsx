import { act, renderHook } from "@testing-library/react";
import type { ReactNode } from "react";
import { Provider } from "react-redux";
import { afterEach, describe, expect, it, vi } from "vitest";
import { loginSuccess } from "#/account/authSection";
import { createAppStore } from "#/core/createAppStore";
import { setOrganization, setUserFeatureFlags, setUserInfo } from "#/organization/accountSection";
import { fetchOrganizations, forgetOrganizationsFetch } from "#/organization/fetchOrganizations";
import type { Language, Organization, UserInfo } from "#/services/records";
import { setActiveTargetLocale, setUserLocale } from "#/state/settingsSection";
import { signOut } from "#/state/signOut";
import { publishStore } from "#/state/storeHandle";
import { setAppTexts } from "#/texts/appTextsSection";
import { setLanguages } from "#/texts/languagesSection";
import { scriptFetch } from "#/testing/scriptedFetch";
import { logTranslationToSession, type SessionLogTranslation } from "./logTranslationToSession";
import { openLog } from "./openLog";
import { flushPendingLogs } from "./pendingLogs";
import { selectSessionLogEntriesForActiveSessions } from "./sessionLoggingSection";
import { useSessionLogging } from "./useSessionLogging";

const organization = (id: number, ...settings: string[]) =>
  ({ id, settings: settings.map((name) => ({ name, value: "true" })) }) as Organization;
const language = (languageCode: string, name: string) => ({ languageCode, name }) as Language;

const translation: SessionLogTranslation = {
  direction: "hcpToPatient",
  origin: "phrase",
  translationMethod: "verified",
  sourceText: "",
  targetText: "",
};

function setUp() {
  const { store } = createAppStore();
  publishStore(store);
  flushPendingLogs();
  store.dispatch(loginSuccess());
  store.dispatch(setUserLocale({ newCulture: "en-US" }));
  store.dispatch(setActiveTargetLocale("sv-SE"));
  const languages = [language("en-US", "English"), language("sv-SE", "Swedish")];
  store.dispatch(setLanguages({ culture: "en-US", languages }));
  store.dispatch(
    setAppTexts({
      culture: "en-US",
      appTexts: [{ name: "featureFlag_sessionLogging", text: "on" }],
    }),
  );
  const wrapper = ({ children }: { children: ReactNode }) => (
    <Provider store={store}>{children}</Provider>
  );
  const { result } = renderHook(useSessionLogging, { wrapper });
  let minute = 0;
  return {
    dispatch: (action: Parameters<typeof store.dispatch>[0]) => act(() => store.dispatch(action)),
    switchFeature: (isOn: boolean) =>
      act(() => store.dispatch(setUserFeatureFlags({ feature_session_logging: isOn }))),
    say(sourceText: string, details: Partial<SessionLogTranslation> = {}) {
      act(() =>
        store.dispatch(
          logTranslationToSession({
            ...translation,
            sourceText,
            createdAt: new Date(2026, 2, 9, 10, minute++).toISOString(),
            ...details,
          }),
        ),
      );
    },
    gating: () => [result.current.featureAvailable, result.current.enabled],
    entries: () => selectSessionLogEntriesForActiveSessions(store.getState()),
    texts: () =>
      selectSessionLogEntriesForActiveSessions(store.getState()).map(
        ({ sourceText }) => sourceText,
      ),
  };
}

afterEach(() => {
  forgetOrganizationsFetch();
  vi.unstubAllGlobals();
});

it.each<[string, Partial<SessionLogTranslation>, string]>([
  ["a phrase", {}, "hcp: English, Swedish"],
  ["a reply", { origin: "reply", direction: "patientToHcp" }, "patient: Swedish, English"],
  ["what staff said", { origin: "liveTranslate" }, "hcp: English, Swedish"],
  [
    "what the patient said",
    { origin: "liveTranslate", direction: "patientToHcp" },
    "patient: Swedish, English",
  ],
  ["given languages", { targetLanguage: language("de-DE", "German") }, "hcp: English, German"],
])("%s is logged with its speaker and languages", (_case, details, expected) => {
  const { switchFeature, say, entries } = setUp();
  switchFeature(true);
  say("Sit", { metadata: { labelId: 7, route: "Area" }, ...details });
  const [logged] = entries();
  expect(`${logged?.speaker}: ${logged?.sourceLanguageName}, ${logged?.targetLanguageName}`).toBe(
    expected,
  );
  expect(logged?.metadata).toEqual({ labelId: 7, route: "Area" });
});

it.each<[string, string[], boolean[]]>([
  ["no rule", [], [true, true]],
  ["logging forbidden", ["DisableSessionLogging"], [true, false]],
  ["and its controls hidden", ["DisableSessionLogging", "HideOptInFeatures"], [false, false]],
])("an organization decides whether there is a log: %s", (_case, settings, expected) => {
  const { dispatch, switchFeature, say, gating, texts } = setUp();
  dispatch(setOrganization(organization(1, ...settings)));
  say("before");
  switchFeature(true);
  say("after");
  expect(gating()).toEqual(expected);
  expect(texts()).toEqual(expected[1] ? ["before", "after"] : []);
});

describe("translations made before the feature is known", () => {
  it("are logged in order once it is, the 25 newest of them", () => {
    const { dispatch, switchFeature, say, texts } = setUp();
    for (let index = 0; index < 30; index++) say(`${index}`);
    dispatch(setOrganization(organization(1)));
    switchFeature(true);
    expect(texts()).toEqual(Array.from({ length: 25 }, (_, index) => `${index + 5}`));
  });

  it.each([
    ["allows the log", organization(1), ["early"]],
    ["forbids it", organization(1, "DisableSessionLogging"), []],
  ])("wait for an organization that %s", (_case, found, expected) => {
    const { dispatch, switchFeature, say, texts } = setUp();
    switchFeature(true);
    scriptFetch(() => new Promise(() => {}));
    void fetchOrganizations();
    say("early");
    expect(texts()).toEqual([]);
    dispatch(setOrganization(found));
    expect(texts()).toEqual(expected);
  });

  it.each([
    ["another organization", setOrganization(organization(2))],
    ["another user", setUserInfo({ id: "other" } as UserInfo)],
    ["nobody", signOut()],
  ])("never reach the log of %s", (_case, change) => {
    const { dispatch, switchFeature, say, texts } = setUp();
    dispatch(setOrganization(organization(1)));
    dispatch(setUserInfo({ id: "me" } as UserInfo));
    say("private");
    const writeLate = openLog();
    dispatch(change);
    const late = { ...translation, sourceText: "late" };
    act(() => writeLate(late));
    switchFeature(true);
    act(() => writeLate(late));
    expect(texts()).toEqual([]);
  });
});
