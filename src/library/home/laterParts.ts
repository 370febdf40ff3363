import { lazyScreen } from "#/design/states/lazyScreen";

/** What of the library nobody sees before asking for it: fetched once the start is over. */
export const SortableLibraryItems = lazyScreen(() =>
  import("../sorting/SortableLibraryItems").then((room) => room.SortableLibraryItems),
);
export const LibrarySearchResults = lazyScreen(() =>
  import("../search/LibrarySearchResults").then((room) => room.LibrarySearchResults),
);

export function preloadLaterParts(): void {
  SortableLibraryItems.preload();
  LibrarySearchResults.preload();
}
