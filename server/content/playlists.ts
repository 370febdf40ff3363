/*
 * Holds sample playlists of users and clinics, and the library entries through which users keep
 * playlists or content groups. Each sample entry points to one of the two by id.
 */
import type { Playlist, YourLibraryItem } from "../../src/services/records";

/** A list belongs to a user or to a clinic. `deviceId`: the device that holds a user's list. */
export interface PlaylistRecord extends Playlist {
  userId?: string;
  clinicId?: number;
  deviceId?: string;
}
export interface LibraryRecord extends YourLibraryItem {
  id: number;
  userId: string;
}

/**
 * Both lists below use these numbers, which keeps them in step: n = 7 gives playlist 507 "List 7"
 * and library item 607, which points to it.
 */
const fifty = Array.from({ length: 50 }, (_, i) => i + 1);

/**
 * Playlist 32 is empty, and playlist 31 includes phrase 106, which has only a Spanish text.
 */
export const playlists: PlaylistRecord[] = [
  { id: 31, name: "Morning round", labels: [101, 106, 102], userId: "u1" },
  { id: 32, name: "Night", labels: [], userId: "u1" },
  ...fifty.map((n) => ({ id: 500 + n, name: `List ${n}`, labels: [101], userId: "u4" })),
  {
    id: 41,
    name: "Ward list",
    labels: [101, 103],
    clinicId: 21,
    imageUrl: "{origin}/files/images/heart.svg",
  },
  { id: 42, name: "Discharge", labels: [102], clinicId: 21, originalContentGroupId: 13 },
  { id: 43, name: "South list", labels: [103], clinicId: 22 },
  { id: 44, name: "East list", labels: [101], clinicId: 24 },
];

/** Group 99 doesn't exist. */
export const libraryItems: LibraryRecord[] = [
  { id: 51, contentGroupId: 13, userId: "u1" },
  { id: 52, playlistId: 31, userId: "u1" },
  { id: 53, playlistId: 32, userId: "u1" },
  { id: 54, contentGroupId: 99, userId: "u1" },
  ...fifty.map((n) => ({ id: 600 + n, playlistId: 500 + n, userId: "u4" })),
];
