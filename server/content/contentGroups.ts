/*
 * Holds the sample library's structure: packages, content groups, the entry points of screens and
 * playlist icons. Groups form a graph by number, in which a section lists either child groups or
 * phrase labels. Entry points name the groups where a screen begins, and `entryPoints` is a
 * function because the generated groups are only known to its caller. Some of the data is
 * deliberately awkward, so changes to it can remove a case that the app has to handle.
 */
import type { ContentGroup, PlaylistIcon, PublicPackage } from "../../src/services/records";

export const packages: PublicPackage[] = [
  { name: "md", displayName: "Medicine", sortOrder: 1, isDefaultSelected: true },
  { name: "emergency", displayName: "Emergency", sortOrder: 2, isDefaultSelected: true },
  { name: "kids", displayName: "Children", sortOrder: 3, isDefaultSelected: false },
];

/**
 * Both helpers fill in the other list as empty, so that each section has both.
 */
const phrases = (...labelIds: number[]) => ({ childGroupIds: [], labelIds });
const groups = (...childGroupIds: number[]) => ({ childGroupIds, labelIds: [] });
/**
 * `{origin}` has no dollar sign and so stays in the text as a placeholder for the server's
 * address.
 */
const picture = (id: number) => `{origin}/files/images/group-${id}.svg`;
/**
 * Includes both ends: `numbers(401, 425)` gives 25 labels.
 */
const numbers = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, i) => from + i);

/**
 * Besides ordinary content there are edge cases: 13 repeats phrase 101, 20 has no name, 21 leads
 * only to a group of the "kids" package, and 22 and 23 contain each other. Whoever walks the
 * children must therefore remember which groups were visited.
 */
export const contentGroups: ContentGroup[] = [
  {
    id: 11,
    type: "Branch",
    displayName: "Emergency",
    secondaryText: "First contact",
    squareImage: picture(11),
    sections: [groups(12, 13)],
  },
  {
    id: 12,
    type: "Area",
    displayName: "Pain",
    image: picture(12),
    sections: [phrases(101, 102, 103, 104, 105)],
  },
  {
    id: 13,
    type: "Playlist",
    displayName: "Admission",
    sections: [phrases(101), phrases(102, 101)],
  },
  { id: 14, type: "Module", displayName: "Basics", sections: [phrases(301)] },
  {
    id: 15,
    type: "Branch",
    displayName: "City Hospital",
    secondaryText: "In cooperation",
    squareImage: picture(15),
    sections: [groups(13, 16), groups(16, 12)],
  },
  { id: 16, type: "Playlist", displayName: "Night shift", sections: [phrases(107, 108, 109, 112)] },
  { id: 17, type: "Playlist", displayName: "Consent", sections: [phrases(301)] },
  {
    id: 18,
    type: "Area",
    displayName: "Body",
    image: picture(18),
    packages: ["md"],
    sections: [phrases(...numbers(401, 425), 110, 111)],
  },
  {
    id: 19,
    type: "Playlist",
    displayName: "Toddlers",
    packages: ["kids"],
    sections: [phrases(105)],
  },
  { id: 20, type: "Playlist", displayName: "", sections: [phrases(101)] },
  { id: 21, type: "Branch", displayName: "Only for children", sections: [groups(19)] },
  { id: 22, type: "Branch", displayName: "Loop A", sections: [groups(23)] },
  { id: 23, type: "Branch", displayName: "Loop B", sections: [groups(22)] },
  { id: 24, type: "Branch", displayName: "Ward rounds", sections: [groups(11, 12, 13, 14)] },
  { id: 25, type: "Branch", displayName: "Specialities", sections: [groups(11, 15, 24)] },
];

export interface EntryPoint {
  /** A "*" at the beginning stands for any beginning. */
  key: string;
  /**
   * Either list may be absent, so readers have to allow for both cases.
   */
  entries: { contentGroupIds?: number[]; packages?: string[] }[];
}

/** Group 999 doesn’t exist: the app has to cope with that. Generated phrases are reached through the first screen. */
export const entryPoints = (firstExtraGroup: number[]): EntryPoint[] => [
  { key: "Discover", entries: [{ contentGroupIds: [12, 13] }, { contentGroupIds: [13, 16, 999] }] },
  { key: "tutorial_playlists", entries: [{ contentGroupIds: [13, 16, 17, 999] }] },
  {
    key: "*_top_section_v1",
    entries: [{ contentGroupIds: [11, 14, 12, 999, ...firstExtraGroup] }],
  },
  { key: "*_square_card_carousel_v1", entries: [{ contentGroupIds: [12, 18, 13, 16, 11, 999] }] },
  { key: "*_popular_v1", entries: [{ contentGroupIds: [13, 18, 11, 24, 25, 999] }] },
  { key: "*_collaborations_v1", entries: [{ contentGroupIds: [15, 12, 999] }] },
];

/**
 * The file is named after the lowercase display name, so renaming an icon also changes its
 * address: "Tooth" with "png" leads to `{origin}/files/images/tooth.png`.
 */
const icon = (id: number, displayName: string, ending = "svg"): PlaylistIcon => ({
  id,
  displayName,
  url: `{origin}/files/images/${displayName.toLowerCase()}.${ending}`,
});

export const icons: PlaylistIcon[] = [
  icon(1, "Bandage"),
  icon(2, "Child"),
  icon(3, "Ear"),
  icon(4, "Heart"),
  icon(5, "Pill"),
  icon(6, "Tooth", "png"),
];
