import { lazyScreen } from "#/design/states/lazyScreen";

/** Parts of the library that are only shown on request. Their code is loaded after the start. */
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
