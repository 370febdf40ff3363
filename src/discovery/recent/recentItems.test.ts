// @vitest-environment jsdom
import { expect, it } from "vitest";
import type { ContentGroup } from "#/services/records";
import { findRecentItems } from "./useRecentItems";

/**
 * The type is a parameter because it decides whether findRecentItems keeps the group.
 */
const group = (id: number, type: ContentGroup["type"]): ContentGroup => ({
  id,
  type,
  displayName: `Group ${id}`,
  image: "heart.svg",
  sections: [],
});
const playlist = (id: number, imageUrl?: string) => ({
  id,
  name: `List ${id}`,
  labels: [],
  imageUrl,
});

it("finds items by type and id, and leaves out hidden ones", () => {
  // The number 7 stands for both a group and a playlist, which shows that the type takes part in
  // the lookup. Group 8 is dropped for its type and both 99s because nothing has that id, so seven
  // entries give four items.
  const found = findRecentItems(
    [
      { type: "contentGroup", id: 7 },
      { type: "external", id: 7 },
      { type: "contentGroup", id: 8 },
      { type: "contentGroup", id: 99 },
      { type: "external", id: 99 },
      { type: "external", id: 41 },
      { type: "external", id: 42 },
    ],
    {
      groups: [group(7, "Area"), group(8, "Branch")],
      personalPlaylists: [playlist(7)],
      clinicPlaylists: [playlist(41), playlist(42, "own.svg")],
      libraryItems: [{ id: 1, contentGroupId: 7 }],
    },
  );
  // Only the group with id 7 is starred, although a playlist shares its number. List 42 keeps its
  // own picture, while 41 falls back to a built-in one.
  expect(
    found.map(({ key, subtitleKey, icon, starred }) => [key, subtitleKey, icon, starred]),
  ).toEqual([
    ["contentGroup-7", "area", "heart.svg", true],
    ["external-7", "yourPlaylist", "PLAYLIST", false],
    ["external-41", "sharedList", "CLINIC_PLAYLIST", false],
    ["external-42", "sharedList", "own.svg", false],
  ]);
});
