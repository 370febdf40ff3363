import type { Reducer, UnknownAction } from "@reduxjs/toolkit";
import {
  playlistDraftsReducer,
  type PlaylistDraftsState,
} from "#/library/editor/playlistDraftsSection";
import { fromLogRecords, toLogRecords } from "#/session_log/sessionLogRecords";
import { sessionLoggingReducer } from "#/session_log/sessionLoggingSection";
import type { StoredRecord } from "./storedRecord";

/** What users make. On the device it lies in records of its own, in a folder for each user. */
interface OwnSection<State = object> {
  key: "playlistDrafts" | "sessionLogging";
  reducer: Reducer<State, UnknownAction>;
  toRecords(state: State): StoredRecord;
  /** Also of some records only. */
  fromRecords(records: StoredRecord): State;
}

const section = <State>(own: OwnSection<State>) => own as unknown as OwnSection;

export const ownSections = [
  section<PlaylistDraftsState>({
    key: "playlistDrafts",
    reducer: playlistDraftsReducer,
    toRecords: ({ drafts }) => drafts,
    fromRecords: (records) => ({ drafts: records as PlaylistDraftsState["drafts"] }),
  }),
  section({
    key: "sessionLogging",
    reducer: sessionLoggingReducer,
    toRecords: toLogRecords,
    fromRecords: fromLogRecords,
  }),
];

export interface Place {
  ownerId: string;
  key: OwnSection["key"];
}

export const sectionOf = ({ key }: Place) => ownSections.find((own) => own.key === key)!;
/** Begins the keys of all users' records. */
export const OWN = "lumaro.users/";
export const folderOf = ({ ownerId, key }: Place) => `${OWN}${encodeURIComponent(ownerId)}/${key}/`;
