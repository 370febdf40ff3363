import type { Reducer, StoreEnhancer, UnknownAction } from "@reduxjs/toolkit";
import { NOTE } from "#/session_log/sessionLogRecords";
import { accountDeleted, signOut } from "#/state/signOut";
import type { RootState } from "#/state/RootState";
import { ownerOf, stateRestored } from "../savedState/earlyActions";
import { folderOf, ownSections, type Place } from "./ownSections";

/** A change that the device has yet to make. */
export interface OwnChange extends Place {
  action: UnknownAction;
  /** The beginnings of the names of the records that it concerns. */
  names: string[];
}

const concernSame = (one: OwnChange, other: OwnChange) =>
  folderOf(one) === folderOf(other) &&
  one.names.some((name) =>
    other.names.some((start) => name.startsWith(start) || start.startsWith(name)),
  );

/** The change, behind those from before it that must not come after it. */
export function withEarlier(ownChanges: OwnChange[], change: OwnChange): OwnChange[] {
  const found = [change];
  for (const earlier of ownChanges.slice(0, ownChanges.indexOf(change)).reverse())
    if (found.some((one) => concernSame(one, earlier))) found.unshift(earlier);
  return found;
}

export interface OwnChanges {
  ownChanges: OwnChange[];
}

const emptySections = Object.fromEntries(
  ownSections.map(({ key, reducer }) => [key, reducer(undefined, { type: "" })]),
);

function findNames(
  { key, toRecords }: (typeof ownSections)[number],
  before: RootState,
  after: RootState,
  action: UnknownAction,
): string[] {
  const [was, is] = [before[key], after[key]];
  // Also what hasn't been read here, or couldn't be.
  if (signOut.match(action) || accountDeleted.match(action)) return [""];
  if (was === is) return [];
  const [old, now] = [toRecords(was), toRecords(is)];
  const names = Object.keys({ ...old, ...now }).filter(
    (name) => name !== NOTE && old[name] !== now[name],
  );
  // It would tie all changes to each other: on a full device, none could be deleted before the refused ones are made.
  return names.length > 0 ? names : [NOTE];
}

/** Notes what users change of their own, and lets go of it when they leave. */
export const withOwnChanges: StoreEnhancer<OwnChanges> = (createStore) => (reducer, initial) => {
  const ownChanges: OwnChange[] = [];
  const plain = reducer as unknown as Reducer<RootState, UnknownAction>;
  const noting = (before: RootState | undefined, action: UnknownAction) => {
    const after = plain(before, action);
    const ownerId = before && ownerOf(before);
    if (ownerId !== undefined && !stateRestored.match(action))
      for (const own of ownSections) {
        const names = findNames(own, before!, after, action);
        if (names.length > 0) ownChanges.push({ ownerId, key: own.key, action, names });
      }
    return !before || ownerOf(after) === ownerId ? after : { ...after, ...emptySections };
  };
  return { ...createStore(noting as unknown as typeof reducer, initial), ownChanges };
};
