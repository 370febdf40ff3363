/*
 * Compares the query with the names in the user's library by plain substring, then takes the
 * groups that these matches stand for out of the found ones. Personal playlists are matched first,
 * since a clinic playlist with the same id is dropped.
 */
import type { Playlist } from "#/services/records";
import type { ContentGroup } from "#/services/records";

interface LibrarySearchMatches {
  personal: Playlist[];
  clinic: Playlist[];
  saved: ContentGroup[];
  /** Search results that aren't in the user's library. */
  api: ContentGroup[];
}

interface SearchedLibrary {
  personalPlaylists: readonly Playlist[];
  clinicPlaylists: readonly Playlist[];
  starredGroups: readonly ContentGroup[];
  foundGroups: readonly ContentGroup[];
}

/** Splits the results into those from the user's library and all others. */
export function getLibrarySearchMatches(
  query: string,
  { personalPlaylists, clinicPlaylists, starredGroups, foundGroups }: SearchedLibrary,
): LibrarySearchMatches {
  const wanted = query.trim().toLowerCase();
  const matches = (name: string) => name.toLowerCase().includes(wanted);
  const personal = personalPlaylists.filter(({ name }) => matches(name));
  const personalIds = new Set(personal.map(({ id }) => id));
  const clinic = clinicPlaylists.filter(({ id, name }) => matches(name) && !personalIds.has(id));
  const saved = starredGroups.filter(({ displayName }) => matches(displayName));
  // Built from the matches alone: a starred group whose name doesn't contain the query stays in
  // `api`. Playlists without an original group add `undefined`, which equals no id.
  const ownGroupIds = new Set([
    ...saved.map(({ id }) => id),
    ...[...personal, ...clinic].map(({ originalContentGroupId }) => originalContentGroupId),
  ]);
  return { personal, clinic, saved, api: foundGroups.filter(({ id }) => !ownGroupIds.has(id)) };
}
