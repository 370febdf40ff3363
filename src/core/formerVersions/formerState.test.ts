// @vitest-environment jsdom
import { expect, it, vi } from "vitest";
import { selectSessionLogEntriesForActiveSessions } from "#/session_log/sessionLoggingSection";
import { storeTexts } from "#/testing/storedTexts";
import { createAppStore } from "../createAppStore";
import { keepSessionLog } from "../savedLog/keepSessionLog";
import { createPersistor } from "../savedState/persistor";

async function start({ storage }: ReturnType<typeof storeTexts>) {
  const { store } = createAppStore();
  const report = vi.fn();
  const persistor = createPersistor(store, storage, report);
  keepSessionLog({ store, storage, report });
  await persistor.restored;
  await vi.waitFor(() => expect(store.getState().sessionLogging.isRead).toBe(true));
  return { ...store.getState(), store, report };
}

const createdAt = "2026-03-09T10:00:00.000Z";
const session = (id: string) => ({
  id,
  createdAt,
  title: "Ward 4",
  entries: [{ id, createdAt, sourceText: id }],
});
const account = { userInfo: { id: "anna" }, organization: { id: 3 } };
const entities = {
  languages: { "en-US": [{ languageCode: "es-ES", name: "Spanish" }] },
  appTexts: { "en-US": { yes: "Yes" } },
};
const settings = { userLocale: "en-US", soundPlaySpeed: 1.4, activeTargetLocale: "es-ES" };

const states: Record<number, Record<string, unknown>> = {
  2: {
    settings: { ...settings, onboardingFinished: true, recentSearches: [12] },
    account,
    entities,
  },
  17: {
    settings,
    account,
    entities,
    sessionLogging: {
      sessions: { one: session("one"), two: session("two") },
      savedSessionIds: ["two"],
      archivedSessions: { old: session("old") },
    },
  },
  28: {
    settings: { ...settings, autoplayTakeTurns: false, autoplayHandsFree: true },
    account,
    entities,
    sessionLogging: {
      sessions: { "2026-03-09": session("one") },
      archivedSessions: [session("two")],
    },
  },
};
const asTexts = (state: object) =>
  Object.fromEntries(Object.entries(state).map(([key, value]) => [key, JSON.stringify(value)]));

it.each([
  [2, "as texts", asTexts({ ...states[2], _persist: { version: 2, rehydrated: true } })],
  [17, "as it is", { ...states[17], version: 17 }],
  [28, "as texts", asTexts({ ...states[28], _persist: { version: 28 } })],
])("takes over the state of version %i, with each section %s", async (version, _how, saved) => {
  const device = storeTexts({ "lumaro.state": saved });
  for (const run of ["takes it over", "has it"]) {
    const { settings: found, entities: content, account: who, ...state } = await start(device);
    expect(found, run).toMatchObject(settings);
    expect(who, run).toMatchObject(account);
    expect(content.languages["en-US"]).toHaveLength(1);
    expect(content.appTexts).toEqual(entities.appTexts);
    expect(found.onboarding.pitchSlidesCompleted).toBe(version === 2);
    if (version === 2) expect(found.recentSearches).toEqual([{ type: "phrase", id: 12 }]);
    if (version === 28) expect(found.autoplayHandsFree).toBe(false);
    const log = selectSessionLogEntriesForActiveSessions(state.store.getState());
    expect(log.map(({ sourceText }) => sourceText)).toEqual(version === 2 ? [] : ["one"]);
    expect(state.sessionLogging.archivedSessions).toHaveLength({ 2: 0, 17: 2, 28: 1 }[version]!);
    for (const day of Object.values(state.sessionLogging.sessions))
      expect(day.title).toBe("Ward 4");
    expect(device.texts.has("lumaro.state")).toBe(false);
    expect(state.report).not.toHaveBeenCalled();
  }
});

it("leaves out only damaged sections, and keeps the former record until it can be split", async () => {
  const saved = { ...asTexts({ ...states[28], version: 28 }), settings: '{"userLocale":"en' };
  const device = storeTexts({ "lumaro.state": saved });
  const update = device.storage.update.getMockImplementation()!;
  device.storage.update.mockImplementation(async (_prefixes, decide) => {
    decide(Object.fromEntries(device.texts));
    throw new Error("Full");
  });
  const first = await start(device);
  expect(first.account).toMatchObject(account);
  expect(device.texts.has("lumaro.state")).toBe(true);
  device.storage.update.mockImplementation(update);
  const next = await start(device);
  expect([next.settings.soundPlaySpeed, next.sessionLogging.archivedSessions.length]).toEqual([
    1, 1,
  ]);
});
