// @vitest-environment jsdom
import { beforeEach, describe, expect, it } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { setOrganization } from "#/organization/accountSection";
import type { Organization } from "#/services/records";
import { signOut } from "#/state/signOut";
import type { NewSessionLogEntry } from "./sessionLogEntries";
import {
  clearEntries,
  clearStoredSessions,
  deleteStoredSession,
  logEntry,
  saveCurrentSession,
  selectHasSessionLogEntries,
  selectSessionLogEntries,
  selectSessionLogEntriesBySessionId,
  selectSessionLogEntriesForActiveSessions,
  selectSessionLoggingStoredSessions,
  setClearOnSignOutEnabled,
  setSessionLogDisplayMode,
  setSessionLoggingEnabled,
} from "./sessionLoggingSection";

/**
 * The helpers below read this variable when they are called, so they use the store that was
 * created for the current test.
 */
let { store } = createAppStore();
beforeEach(() => ({ store } = createAppStore()));

// Without a zone: local times, as an entry's day is the user's day.
const at = (time: string, day = "2026-03-09") => new Date(`${day}T${time}`).toISOString();
/**
 * The id and the sessionId are missing because logging assigns them. The time falls on 2026-03-09
 * unless a change replaces createdAt.
 */
const entry = (time: string, change: Partial<NewSessionLogEntry> = {}): NewSessionLogEntry => ({
  direction: "hcpToPatient",
  origin: "phrase",
  translationMethod: "verified",
  speaker: "hcp",
  sourceText: "Sit down",
  targetText: "Sätt dig",
  createdAt: at(time),
  ...change,
});
const log = (...entries: NewSessionLogEntry[]) =>
  entries.forEach((added) => store.dispatch(logEntry(added)));
/**
 * Turns the stored times back into local clock times, the reverse of the helper that builds them.
 */
const shown = () =>
  selectSessionLogEntriesForActiveSessions(store.getState()).map(({ createdAt }) =>
    new Date(createdAt).toTimeString().slice(0, 8),
  );
const section = () => store.getState().sessionLogging;
/**
 * Contains just what the current organization can see, so saving with these ids leaves the entries
 * of others alone.
 */
const allIds = () => selectSessionLogEntriesForActiveSessions(store.getState()).map(({ id }) => id);
const save = () => store.dispatch(saveCurrentSession({ entryIds: allIds() }));

describe("a logged translation", () => {
  // The last value says whether the second entry is stored as well. The window includes its limit:
  // a distance of 5000 ms is still a duplicate, 5001 ms is not. The distance counts in both
  // directions, which covers the entry that is 2 seconds earlier. Language names aren't compared,
  // whereas the text and the playlist are.
  it.each<[string, NewSessionLogEntry, boolean]>([
    ["the same, 5 seconds later", entry("10:00:05"), false],
    ["the same, later than that", { ...entry("10:00:05"), createdAt: at("10:00:05.001") }, true],
    ["the same, reported late", entry("09:59:58"), false],
    ["the same in a renamed language", entry("10:00:01", { targetLanguageName: "X" }), false],
    ["the same from another list", entry("10:00:01", { metadata: { playlistId: 3 } }), true],
    ["another text", entry("10:00:01", { targetText: "Sitt ned" }), true],
  ])("is stored once: %s", (_case, second, isStored) => {
    log(entry("10:00:00"), second);
    expect(shown()).toHaveLength(isStored ? 2 : 1);
  });

  it("is sorted by its own time and day, even if it is logged late", () => {
    // Logged as 10, 12, 11 and 9 o'clock, so entries have to be inserted in the middle and at the
    // front, not just appended.
    log(entry("10:00:00"), entry("12:00:00"), entry("11:00:00"), entry("09:00:00"));
    expect(shown()).toEqual(["09:00:00", "10:00:00", "11:00:00", "12:00:00"]);
    // The day was opened by the 10:00 entry; its own time has to move back when an earlier one
    // arrives.
    expect(section().sessions["2026-03-09"]?.createdAt).toBe(at("09:00:00"));
    // An entry from the evening before belongs to that day, although it is logged after those of
    // the next.
    log({ ...entry("10:00:00"), createdAt: at("23:59:00", "2026-03-08") });
    expect(section().sessions["2026-03-08"]?.entries).toHaveLength(1);
  });

  it("replaces the oldest one of a full day, and is not stored while logging is off", () => {
    // Makes 401 entries with the same time. Their different texts keep them from counting as
    // duplicates, and equal times keep their order, so "0" is the one that drops out and "1" comes
    // first.
    for (let index = 0; index <= 400; index++) log(entry("10:00:00", { sourceText: `${index}` }));
    const entries = selectSessionLogEntriesForActiveSessions(store.getState());
    expect([entries.length, entries[0]?.sourceText]).toEqual([400, "1"]);
    store.dispatch(setSessionLoggingEnabled(false));
    log(entry("11:00:00"));
    // Compares the array itself and not its contents: an ignored entry must not make the selector
    // return a new array.
    expect(selectSessionLogEntriesForActiveSessions(store.getState())).toBe(entries);
  });
});

describe("the session log", () => {
  it("moves a saved day into the archive, until that is deleted", () => {
    log(entry("10:00:00"), entry("11:00:00"));
    save();
    // By now there are no visible entries, so this passes an empty list of ids. That means nothing
    // is chosen, unlike leaving the ids out, and no empty session may be added to the archive.
    save();
    const [saved, ...others] = selectSessionLoggingStoredSessions(store.getState());
    expect(others).toEqual([]);
    // A saved session is dated by its last entry, here 11:00.
    expect(saved).toMatchObject({ createdAt: at("11:00:00") });
    expect(selectSessionLogEntriesBySessionId(store.getState(), saved?.id)).toHaveLength(2);
    expect(selectHasSessionLogEntries(store.getState())).toBe(false);
    store.dispatch(deleteStoredSession(saved!.id));
    expect(selectSessionLoggingStoredSessions(store.getState())).toEqual([]);
  });

  it("saves the active day and clears one day or all if no entries are given", () => {
    const yesterday = { ...entry("10:00:00"), createdAt: at("10:00:00", "2026-03-08") };
    log(yesterday, entry("10:00:00"));
    // Without ids this takes the active day, not the whole log: yesterday's entry stays behind
    // until it is cleared below.
    store.dispatch(saveCurrentSession({ title: "Ward 4" }));
    const [saved] = selectSessionLoggingStoredSessions(store.getState());
    // The saved entry must point to its new session and no longer to the day. Matching an array
    // also checks its length, so exactly one entry was saved.
    expect(saved).toMatchObject({ title: "Ward 4", entries: [{ sessionId: saved!.id }] });
    expect(selectSessionLogEntries(store.getState())).toEqual([]);
    log(entry("11:00:00"));
    store.dispatch(clearEntries({ sessionId: "2026-03-08", reason: "manual" }));
    expect(shown()).toEqual(["11:00:00"]);
    // Without arguments this clears the remaining days, but not the archive, which has its own
    // action.
    store.dispatch(clearEntries());
    store.dispatch(clearStoredSessions());
    expect([shown(), selectSessionLoggingStoredSessions(store.getState())]).toEqual([[], []]);
  });

  it("applies each change only once, even if its action is repeated", () => {
    log(entry("09:00:00"));
    // The id is already in the action's payload, so dispatching this object again repeats the same
    // entry and doesn't create another.
    const said = logEntry(entry("10:00:00"));
    const entryIds = [
      selectSessionLogEntriesForActiveSessions(store.getState())[0]!.id,
      said.payload.id,
    ];
    const saving = saveCurrentSession({ entryIds });
    // The second dispatch finds the entry in its day. The fourth comes after it was moved to the
    // archive and must not bring it back. The last save finds nothing left to move, so one session
    // with two entries remains.
    for (const action of [said, said, saving, said, saving]) store.dispatch(action);
    expect(shown()).toEqual([]);
    expect(section().archivedSessions.map(({ entries }) => entries.length)).toEqual([2]);
  });

  it("clears one day or all, and keeps what was saved", () => {
    log(entry("10:00:00"));
    save();
    log(entry("11:00:00"), { ...entry("10:00:00"), createdAt: at("10:00:00", "2026-03-08") });
    // A day's key works as a session id here, which gives access to yesterday's entry without
    // today's.
    const [older] = selectSessionLogEntriesBySessionId(store.getState(), "2026-03-08");
    store.dispatch(clearEntries({ entryIds: [older!.id] }));
    expect(selectHasSessionLogEntries(store.getState())).toBe(true);
    store.dispatch(clearEntries({ entryIds: allIds() }));
    expect(selectHasSessionLogEntries(store.getState())).toBe(false);
    // The 10:00 entry was saved before the clearing, so it has to survive both calls.
    expect(section().archivedSessions).toHaveLength(1);
  });

  it("is kept at a sign-out unless the user has chosen to clear it", () => {
    log(entry("10:00:00"));
    // Changes a setting from its default, so that the reset further down can be seen.
    store.dispatch(setSessionLogDisplayMode("bothLanguages"));
    const before = section();
    store.dispatch(signOut());
    // A sign-out without clearing has to leave the very same state object, not an equal copy.
    expect(section()).toBe(before);
    store.dispatch(setClearOnSignOutEnabled(true));
    store.dispatch(signOut());
    // Clearing also removes the archive and resets the settings, including the choice to clear at
    // sign-out. What remains is the note of when and why it was cleared.
    expect(section()).toEqual({
      sessions: {},
      archivedSessions: [],
      userSettings: { enabled: true, clearOnSignOut: false, displayMode: "myLanguage" },
      lastClearedAt: expect.any(String),
      lastClearedReason: "signOut",
    });
  });
});

it("shows only the current organization's entries", () => {
  // Only the id is filled in, hence the cast.
  const workFor = (id: number) => store.dispatch(setOrganization({ id } as Organization));
  const texts = () =>
    selectSessionLogEntriesForActiveSessions(store.getState()).map(({ sourceText }) => sourceText);
  // Both entries have the same time and day, so nothing but the organization can keep them apart.
  for (const organizationId of [1, 2]) {
    workFor(organizationId);
    log(entry("10:00:00", { organizationId, sourceText: `of ${organizationId}` }));
    expect(texts()).toEqual([`of ${organizationId}`]);
  }
  // Organization 2 is current at this point, so the archived session belongs to it.
  save();
  const [saved] = selectSessionLoggingStoredSessions(store.getState());
  workFor(1);
  expect(texts()).toEqual(["of 1"]);
  expect(selectSessionLoggingStoredSessions(store.getState())).toEqual([]);
  // Even with the exact id of the saved session, another organization gets no entries.
  expect(selectSessionLogEntriesBySessionId(store.getState(), saved!.id)).toEqual([]);
});

it("finds a day's entries by their own time, even if they are stored in several days", () => {
  // The early entry has no organization and the late one has organization 1, so they are stored
  // under "2026-03-09" and "2026-03-09.1". Both are visible to organization 1.
  const [early, late] = [entry("10:00:00"), entry("11:00:00", { organizationId: 1 })];
  store.dispatch(setOrganization({ id: 1 } as Organization));
  // The later entry is logged first, so the expected order can't come from the order of logging.
  log(late, early);
  expect(Object.keys(section().sessions)).toHaveLength(2);
  const found = selectSessionLogEntriesBySessionId(store.getState(), "2026-03-09");
  expect(found.map(({ createdAt }) => createdAt)).toEqual([at("10:00:00"), at("11:00:00")]);
  // Saving by ids has to collect from both stored days and put the result into a single session.
  store.dispatch(saveCurrentSession({ entryIds: found.map(({ id }) => id) }));
  expect(selectHasSessionLogEntries(store.getState())).toBe(false);
  expect(selectSessionLoggingStoredSessions(store.getState())[0]?.entries).toHaveLength(2);
});
