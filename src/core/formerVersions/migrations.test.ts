import { describe, expect, it } from "vitest";
import { migrations } from "./migrations";
import type { StoredRecord } from "../savedState/storedRecord";

/** Brings a state of one version to another. */
function migrate(state: StoredRecord, from: number, to = 29): StoredRecord {
  let current = state;
  for (let version = from + 1; version <= to; version++) current = migrations[version]!(current);
  return current;
}

const language = (id: number) => ({ id });

describe("migrations", () => {
  it("has a step for every version", () => {
    expect(Object.keys(migrations).map(Number)).toEqual(
      Array.from({ length: 28 }, (_, index) => index + 2),
    );
  });

  it.each<[string, number, number, StoredRecord, StoredRecord]>([
    [
      "onboarding and recent searches out of older facts",
      1,
      11,
      {
        settings: { onboardingFinished: true, recentSearches: [4, 9] },
        entities: { categories: [1], other: 2 },
      },
      {
        settings: {
          onboarding: {
            pitchSlidesCompleted: true,
            personalizationCompleted: false,
            functionalOnboardingCompleted: false,
          },
          recentSearches: [
            { type: "phrase", id: 4 },
            { type: "phrase", id: 9 },
          ],
        },
        entities: { other: 2 },
      },
    ],
    [
      "offline languages out of a plain list",
      8,
      9,
      { sound: { offlineLanguages: [language(1)] } },
      {
        sound: {
          offlineLanguages: { selectedLanguages: [language(1)], onlyDownloadPlaylistSounds: false },
          downloadedSounds: { downloadsByCulture: {} },
        },
      },
    ],
    [
      "the branch that holds phrases",
      18,
      19,
      { entities: { translations: { md: { "en-US": [] }, patient: { "en-US": [{ id: 1 }] } } } },
      { entities: { translations: { "en-US": [{ id: 1 }] } }, account: { publicPackages: [] } },
    ],
    [
      "a branch whose only value is false",
      18,
      19,
      { entities: { translations: { md: { flag: false }, patient: { "en-US": [{ id: 1 }] } } } },
      { entities: { translations: { flag: false } } },
    ],
    [
      "selected languages of both branches, each once",
      20,
      21,
      {
        sound: {
          offlineLanguages: {
            selectedLanguages: {
              md: [language(1), language(2)],
              patient: [language(2), language(3)],
            },
          },
        },
      },
      {
        sound: {
          offlineLanguages: {
            onlyDownloadPlaylistSounds: true,
            selectedLanguages: [language(1), language(2), language(3)],
          },
        },
        personalization: { recentlyUsedPlaylists: [] },
      },
    ],
    [
      "downloads of both branches, the second winning",
      20,
      21,
      {
        sound: {
          downloadedSounds: {
            md: { "ar-SA": { a: "DONE", b: "WAITING" } },
            patient: { "ar-SA": { b: "DONE" } },
          },
        },
      },
      {
        sound: { downloadedSounds: { downloadsByCulture: { "ar-SA": { a: "DONE", b: "DONE" } } } },
      },
    ],
    [
      "downloads that have their new form already",
      20,
      21,
      {
        sound: {
          downloadedSounds: { downloadsByCulture: { "ar-SA": { a: "DONE" }, "fr-FR": {} } },
        },
      },
      {
        sound: {
          downloadedSounds: { downloadsByCulture: { "ar-SA": { a: "DONE" }, "fr-FR": {} } },
        },
      },
    ],
    [
      "autoplay switched off",
      27,
      29,
      { settings: { autoplayLiveTranslate: false } },
      { settings: { autoplayTakeTurns: false, autoplayHandsFree: false } },
    ],
    [
      "autoplay never chosen",
      27,
      29,
      { settings: {} },
      { settings: { autoplayTakeTurns: true, autoplayHandsFree: true } },
    ],
    [
      "autoplay chosen for one of two",
      28,
      29,
      { settings: { autoplayHandsFree: false } },
      { settings: { autoplayTakeTurns: false, autoplayHandsFree: false } },
    ],
    [
      "a default session log",
      15,
      18,
      {},
      {
        sessionLogging: {
          sessions: {},
          archivedSessions: [],
          userSettings: { enabled: true },
          activeSessionId: null,
        },
      },
    ],
  ])("gives %s", (_, from, to, old, expected) => {
    expect(migrate(old, from, to)).toMatchObject(expected);
  });

  it("takes an empty state through all steps", () => {
    expect(migrate({}, 1)).toMatchObject({
      account: { availableOrganizations: [], selectedPackageKeys: null },
      contentHighlight: { contentHighlights: [], packageMembershipById: {} },
    });
  });
});

describe("the session log", () => {
  const entry = (id: string, createdAt?: string) => ({ id, createdAt });
  // Without a zone: local times, as the day of an entry is the user's day.
  const old = {
    savedSessionIds: ["saved", "gone"],
    sessions: {
      a: {
        id: "a",
        createdAt: "2026-03-05T08:00:00",
        title: "Ward",
        entries: [entry("a2", "2026-03-05T10:00:00"), entry("lost")],
      },
      b: {
        id: "b",
        createdAt: "2026-03-05T09:00:00",
        title: "Later",
        entries: [entry("b1", "2026-03-05T09:00:00")],
      },
      saved: {
        id: "saved",
        createdAt: "2026-03-01T09:00:00",
        entries: [entry("s1", "2026-03-02T09:00:00")],
      },
    },
    archivedSessions: {
      empty: { id: "empty" },
      recent: { id: "recent", createdAt: "2026-03-04T09:00:00" },
    },
    userSettings: { enabled: false },
    activeSessionId: "b",
  };
  const log = migrate({ sessionLogging: old }, 17, 18).sessionLogging as typeof old;

  it("becomes one session a day, oldest entry first", () => {
    expect(log.sessions).toEqual({
      "2026-03-05": {
        id: "2026-03-05",
        title: "Ward",
        createdAt: new Date("2026-03-05T09:00:00").toISOString(),
        entries: [
          { id: "b1", createdAt: "2026-03-05T09:00:00", sessionId: "2026-03-05" },
          { id: "a2", createdAt: "2026-03-05T10:00:00", sessionId: "2026-03-05" },
        ],
      },
    });
    expect(log.activeSessionId).toBe("2026-03-05");
  });

  it("keeps saved and archived sessions in one list, newest first", () => {
    expect(log.archivedSessions).toMatchObject([
      { id: "recent", createdAt: "2026-03-04T09:00:00" },
      { id: "saved", createdAt: new Date("2026-03-02T09:00:00").toISOString() },
      { id: "empty", createdAt: "1970-01-01T00:00:00.000Z", entries: [] },
    ]);
    expect(log).not.toHaveProperty("savedSessionIds");
    expect(log.userSettings).toEqual({ enabled: false });
  });
});
