import { reshapeSessionLoggingArchive } from "./sessionLogArchive";
import {
  isRecord,
  listOrEmpty,
  recordOrEmpty,
  type StoredRecord,
} from "../savedState/storedRecord";

/** Brings a state from the version before to its own. */
type MigrationStep = (state: StoredRecord) => StoredRecord;

const unchanged: MigrationStep = (state) => state;

function change(
  state: StoredRecord,
  section: string,
  to: (old: StoredRecord) => StoredRecord,
): StoredRecord {
  const old = recordOrEmpty(state[section]);
  return { ...state, [section]: { ...old, ...to(old) } };
}

/** A step for states that have the section. */
function within(section: string, to: (old: StoredRecord) => StoredRecord): MigrationStep {
  return (state) => (state[section] ? change(state, section, to) : state);
}

function without(record: StoredRecord, field: string): StoredRecord {
  const { [field]: _, ...rest } = record;
  return rest;
}

function holdsData(value: unknown): boolean {
  if (Array.isArray(value)) return value.length > 0;
  if (isRecord(value)) return Object.values(value).some(holdsData);
  return value !== undefined && value !== null;
}

/** Earlier versions kept content in two package branches, of which mostly one was in use. */
function selectPopulatedPackageBranch(first: unknown, second: unknown, fallback: unknown): unknown {
  if (holdsData(first)) return first;
  if (holdsData(second)) return second;
  return first ?? second ?? fallback;
}

function joinBranches(content: unknown): unknown {
  const { md, patient } = recordOrEmpty(content);
  return selectPopulatedPackageBranch(md, patient, {});
}

/** Both branches' lists in one, the first of equal items kept. */
function joinLists(branches: unknown, identify: (item: StoredRecord) => unknown): StoredRecord[] {
  const { md, patient } = recordOrEmpty(branches);
  const seen = new Set<unknown>();
  return [...listOrEmpty(md), ...listOrEmpty(patient)].filter(isRecord).filter((item) => {
    const identity = identify(item);
    if (seen.has(identity)) return false;
    seen.add(identity);
    return true;
  });
}

function joinDownloads(downloadedSounds: unknown): StoredRecord {
  const downloadsByCulture: StoredRecord = {};
  for (const branch of Object.values(recordOrEmpty(downloadedSounds))) {
    for (const [culture, statuses] of Object.entries(recordOrEmpty(branch))) {
      // Before version 9 there were other values.
      if (!isRecord(statuses)) continue;
      downloadsByCulture[culture] = {
        ...recordOrEmpty(downloadsByCulture[culture]),
        ...statuses,
      };
    }
  }
  return { downloadsByCulture };
}

const addDefaultYourLibraryState = within("account", () => ({ yourLibraryItems: [] }));

const addDefaultStateForCustomInterpreterServiceTypes = within("account", () => ({
  customInterpreterServiceTypes: [],
}));

const removeLanguagesExtraData: MigrationStep = (state) =>
  recordOrEmpty(state.entities).languagesExtraData
    ? { ...state, entities: without(recordOrEmpty(state.entities), "languagesExtraData") }
    : state;

const addSessionLoggingDefaults: MigrationStep = (state) =>
  state.sessionLogging
    ? state
    : {
        ...state,
        sessionLogging: {
          sessions: {},
          archivedSessions: [],
          userSettings: { enabled: true, clearOnSignOut: false, displayMode: "myLanguage" },
          activeSessionId: undefined,
        },
      };

/** The steps, by the version that each leads to. */
export const migrations: Record<number, MigrationStep> = {
  2: (state) =>
    recordOrEmpty(state.entities).categories
      ? change(state, "entities", ({ categories }) => ({ categories: { md: categories } }))
      : state,
  3: within("settings", () => ({ autoplayPhrases: true, showReplies: true })),
  4: within("settings", ({ recentSearches }) => ({ recentSearches: recentSearches || [] })),
  5: (state) => change(state, "account", () => ({ availableOrganizations: [] })),
  6: within("settings", () => ({
    searchCounter: 0,
    searchQuery: undefined,
    searchSurveySettings: {
      nextThresholdDate: undefined,
      searchCountsSeen: [],
      lastSubmittedSearchCount: undefined,
    },
  })),
  7: (state) =>
    state.contentHighlight
      ? state
      : { ...state, contentHighlight: { contentHighlights: [], seenContentHighlights: {} } },
  8: within("settings", () => ({ textScaleMultiplier: 1 })),
  9: (state) =>
    recordOrEmpty(state.sound).offlineLanguages
      ? change(state, "sound", ({ offlineLanguages }) => ({
          offlineLanguages: {
            selectedLanguages: offlineLanguages,
            onlyDownloadPlaylistSounds: Object.keys(offlineLanguages as object).length === 0,
          },
          downloadedSounds: { downloadsByCulture: {} },
        }))
      : state,
  10: within("settings", () => ({
    accountRegistrationInformation: { showBanner: true, showBottomSheet: false },
  })),
  11: (state) =>
    state.settings
      ? {
          ...change(
            state,
            "settings",
            ({ onboardingFinished, activeTargetLocale, recentSearches }) => ({
              onboarding: {
                pitchSlidesCompleted: Boolean(onboardingFinished),
                personalizationCompleted: false,
                functionalOnboardingCompleted: Boolean(activeTargetLocale),
              },
              recentSearches: listOrEmpty(recentSearches).map((id) => ({ type: "phrase", id })),
            }),
          ),
          entities: without(recordOrEmpty(state.entities), "categories"),
        }
      : state,
  12: unchanged,
  13: addDefaultYourLibraryState,
  14: addDefaultStateForCustomInterpreterServiceTypes,
  15: removeLanguagesExtraData,
  16: addSessionLoggingDefaults,
  17: unchanged,
  18: reshapeSessionLoggingArchive,
  19: (state) => {
    const joined = change(state, "entities", (old) => ({
      translations: joinBranches(old.translations),
      ...(old.contentGroupsState
        ? {
            contentGroupsState: {
              ...recordOrEmpty(old.contentGroupsState),
              contentGroups: joinBranches(recordOrEmpty(old.contentGroupsState).contentGroups),
            },
          }
        : {}),
      ...(old.contentEntryPointsState
        ? {
            contentEntryPointsState: {
              ...recordOrEmpty(old.contentEntryPointsState),
              entryPoints: joinBranches(recordOrEmpty(old.contentEntryPointsState).entryPoints),
            },
          }
        : {}),
    }));
    return change(joined, "account", ({ publicPackages }) => ({
      publicPackages: publicPackages ?? [],
    }));
  },
  20: (state) => {
    const addMembership = (section: StoredRecord) => ({
      packageMembershipById: section.packageMembershipById ?? {},
    });
    const withKeys = change(state, "account", ({ selectedPackageKeys }) => ({
      selectedPackageKeys: selectedPackageKeys ?? null,
    }));
    const withGroups = change(withKeys, "entities", (old) =>
      within("contentGroupsState", addMembership)(old),
    );
    return within("contentHighlight", addMembership)(withGroups);
  },
  21: (state) => {
    const withSound = change(state, "sound", ({ downloadedSounds, offlineLanguages }) => {
      const { onlyDownloadPlaylistSounds, selectedLanguages } = recordOrEmpty(offlineLanguages);
      return {
        downloadedSounds: joinDownloads(downloadedSounds),
        offlineLanguages: {
          onlyDownloadPlaylistSounds: onlyDownloadPlaylistSounds ?? true,
          selectedLanguages: Array.isArray(selectedLanguages)
            ? selectedLanguages
            : joinLists(selectedLanguages, ({ id }) => id),
        },
      };
    });
    return change(
      withSound,
      "personalization",
      ({ recentlyUsedPlaylists, recentlyUsedPlaylistsByPackage }) => ({
        recentlyUsedPlaylists: Array.isArray(recentlyUsedPlaylists)
          ? recentlyUsedPlaylists
          : joinLists(recentlyUsedPlaylistsByPackage, ({ id, type }) => `${type} ${id}`),
      }),
    );
  },
  22: (state) =>
    change(state, "account", ({ hasResolvedSelectedPackageKeysFromAccount }) => ({
      hasResolvedSelectedPackageKeysFromAccount: hasResolvedSelectedPackageKeysFromAccount ?? false,
    })),
  23: unchanged,
  24: unchanged,
  25: within("settings", ({ dictationTextScaleMultiplier }) => ({
    dictationTextScaleMultiplier: dictationTextScaleMultiplier ?? 1,
  })),
  26: unchanged,
  27: within("settings", ({ openEntityLastFetchedAt }) => {
    const { appTextsByCulture, languagesByCulture } = recordOrEmpty(openEntityLastFetchedAt);
    return {
      openEntityLastFetchedAt: {
        appTextsByCulture: appTextsByCulture ?? {},
        languagesByCulture: languagesByCulture ?? {},
      },
    };
  }),
  28: (state) => {
    if (!state.settings) return state;
    const { autoplayLiveTranslate, ...settings } = recordOrEmpty(state.settings);
    const isOn = autoplayLiveTranslate ?? true;
    return {
      ...state,
      settings: { ...settings, autoplayTakeTurns: isOn, autoplayHandsFree: isOn },
    };
  },
  29: within("settings", ({ autoplayTakeTurns, autoplayHandsFree }) => {
    const isOn = autoplayTakeTurns ?? autoplayHandsFree ?? true;
    return { autoplayTakeTurns: isOn, autoplayHandsFree: isOn };
  }),
};

/** Runs all steps behind the version that has saved the state. */
export function migrateState(state: StoredRecord, fromVersion: number): StoredRecord {
  const steps = Object.keys(migrations)
    .map(Number)
    .filter((version) => version > fromVersion);
  return steps.reduce((current, version) => migrations[version]!(current), state);
}
