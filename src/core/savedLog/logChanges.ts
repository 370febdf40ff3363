import type { Reducer, StoreEnhancer, UnknownAction } from "@reduxjs/toolkit";
import { selectUserId } from "#/organization/accountSection";
import { NOTE, toLogRecords } from "#/session_log/sessionLogRecords";
import { initialSessionLog, type SessionLoggingState } from "#/session_log/sessionLoggingState";
import type { RootState } from "#/state/RootState";
import { accountDeleted, signOut } from "#/state/signOut";
import { replaceState } from "../savedState/replaceState";

/** A change of a user's session log that the store has made and the device hasn't yet. */
export interface LogChange {
  ownerId: string;
  action: UnknownAction;
  /** The records that it concerns: all whose names begin with one of these. */
  names: string[];
}

const concernSame = (one: LogChange, other: LogChange) =>
  one.ownerId === other.ownerId &&
  one.names.some((name) =>
    other.names.some((start) => name.startsWith(start) || start.startsWith(name)),
  );

/** The change, with all earlier ones that concern the same records, directly or through each other. */
export function withEarlier(changes: LogChange[], change: LogChange): LogChange[] {
  const found = [change];
  for (const earlier of changes.slice(0, changes.indexOf(change)).reverse())
    if (found.some((one) => concernSame(one, earlier))) found.unshift(earlier);
  return found;
}

function findNames(
  before: SessionLoggingState,
  after: SessionLoggingState,
  action: UnknownAction,
): string[] {
  // These may delete the whole log, which this page may not have read.
  if (signOut.match(action) || accountDeleted.match(action)) return [""];
  if (before === after) return [];
  const [old, now] = [toLogRecords(before), toLogRecords(after)];
  const names = Object.keys({ ...old, ...now }).filter(
    (name) => name !== NOTE && old[name] !== now[name],
  );
  // Nearly every change touches the note. As a name it would tie them all together, and on a full device a deletion
  // would wait for the sentences that don't fit.
  return names.length > 0 ? names : [NOTE];
}

export interface LogChanges {
  logChanges: LogChange[];
}

/** Lists what users change in their session logs, and empties the log in the store when its user leaves. */
export const withLogChanges: StoreEnhancer<LogChanges> = (createStore) => (reducer, initial) => {
  const logChanges: LogChange[] = [];
  const plain = reducer as unknown as Reducer<RootState, UnknownAction>;
  const listing = (before: RootState | undefined, action: UnknownAction) => {
    const after = plain(before, action);
    if (!before) return after;
    const ownerId = selectUserId(before);
    if (ownerId !== undefined && !replaceState.match(action)) {
      const names = findNames(before.sessionLogging, after.sessionLogging, action);
      if (names.length > 0) logChanges.push({ ownerId, action, names });
    }
    return selectUserId(after) === ownerId
      ? after
      : { ...after, sessionLogging: initialSessionLog };
  };
  return { ...createStore(listing as unknown as typeof reducer, initial), logChanges };
};
