import { createSelector } from "@reduxjs/toolkit";
import type { ContentGroup } from "#/services/records";
import {
  ContentEntryPointKey,
  selectContentEntryPointsState,
} from "#/texts/contentEntryPointsSection";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";

/** The groups of an entry point in order, without those that have no name or screen. */
const selectGroupsOf = (
  key: ContentEntryPointKey,
  types: ContentGroup["type"][] = ["Playlist", "Area", "Branch"],
) =>
  createSelector(
    [selectContentEntryPointsState, selectNormalizedContentGroups],
    ({ entryPoints }, groups): ContentGroup[] =>
      (entryPoints[key]?.contentGroupIds ?? []).flatMap((id) => {
        const group = groups[id];
        return group?.displayName && types.includes(group.type) ? [group] : [];
      }),
  );

export const selectTopSectionGroups = selectGroupsOf(
  ContentEntryPointKey.VerifiedPhrasesTopSection,
);
export const selectSquareCardGroups = selectGroupsOf(
  ContentEntryPointKey.VerifiedPhrasesSquareCardCarousel,
);
export const selectPopularGroups = selectGroupsOf(ContentEntryPointKey.VerifiedPhrasesPopular);
export const selectCollaborationGroups = selectGroupsOf(
  ContentEntryPointKey.VerifiedPhrasesCollaborations,
  ["Branch"],
);
