import type { ContentGroupType } from "#/texts/contentGroupsSection";
import type { Id } from "#/services/records";

/** One list in a section of the library. */
export interface LibraryListItem {
  /** Of the library's entry, or of the clinic's playlist. Unique in its section. */
  id: Id;
  title: string;
  labelIds: readonly number[];
  /** A built-in picture's name or an address. */
  image: string;
  /** Of a starred content group; playlists have none. */
  type?: ContentGroupType;
  starred?: boolean;
  isLastUsed?: boolean;
  playlistId?: number;
  contentGroupId?: number;
}
