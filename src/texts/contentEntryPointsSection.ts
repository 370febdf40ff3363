import { createSelector, createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import { signOut } from "#/state/signOut";
import { selectNormalizedContentGroups } from "./contentGroupsSection";

/** Places of the app for which the backend selects content groups. */
export const ContentEntryPointKey = {
  Discover: "Discover",
  TutorialPlaylists: "tutorial_playlists",
  VerifiedPhrasesTopSection: "app_verified_phrases_top_section_v1",
  VerifiedPhrasesSquareCardCarousel: "app_verified_phrases_square_card_carousel_v1",
  VerifiedPhrasesCollaborations: "app_verified_phrases_collaborations_v1",
  VerifiedPhrasesPopular: "app_verified_phrases_popular_v1",
} as const;
export type ContentEntryPointKey = (typeof ContentEntryPointKey)[keyof typeof ContentEntryPointKey];

/** In the order in which they are fetched. */
export const contentEntryPointsToPreload: readonly ContentEntryPointKey[] = [
  ContentEntryPointKey.Discover,
  ContentEntryPointKey.TutorialPlaylists,
  ContentEntryPointKey.VerifiedPhrasesTopSection,
  ContentEntryPointKey.VerifiedPhrasesSquareCardCarousel,
  ContentEntryPointKey.VerifiedPhrasesPopular,
  ContentEntryPointKey.VerifiedPhrasesCollaborations,
];

interface ContentEntryPoint {
  contentGroupIds: number[];
}

interface ContentEntryPointsState {
  isDataLoading: boolean;
  entryPoints: Partial<Record<ContentEntryPointKey, ContentEntryPoint | undefined>>;
}

const initialState: ContentEntryPointsState = {
  isDataLoading: true,
  entryPoints: Object.fromEntries(contentEntryPointsToPreload.map((key) => [key, undefined])),
};

const section = createSlice({
  name: "contentEntryPoints",
  initialState,
  reducers: {
    setContentEntryPoint(
      state,
      {
        payload,
      }: PayloadAction<{ entryPointKey: ContentEntryPointKey; entryPoint: ContentEntryPoint }>,
    ) {
      state.entryPoints[payload.entryPointKey] = payload.entryPoint;
      state.isDataLoading = false;
    },
    clearContentEntryPoint(
      state,
      { payload }: PayloadAction<{ entryPointKey: ContentEntryPointKey }>,
    ) {
      state.entryPoints[payload.entryPointKey] = undefined;
      state.isDataLoading = false;
    },
    fetchContentEntryPoint(
      _state,
      _action: PayloadAction<{ entryPointKey: ContentEntryPointKey; retryCount?: number }>,
    ) {},
    fetchContentEntryPointError(state) {
      state.isDataLoading = false;
    },
  },
  extraReducers: (builder) => builder.addCase(signOut, () => initialState),
});

export const {
  setContentEntryPoint,
  clearContentEntryPoint,
  fetchContentEntryPoint,
  fetchContentEntryPointError,
} = section.actions;
export const contentEntryPointsReducer = section.reducer;

export const selectRawContentEntryPointsState = (state: RootState): ContentEntryPointsState =>
  state.entities.contentEntryPointsState;

/** The entry points, without the groups that the user can't see. */
export const selectContentEntryPointsState = createSelector(
  [selectRawContentEntryPointsState, selectNormalizedContentGroups],
  (stored, groups): ContentEntryPointsState => ({
    ...stored,
    entryPoints: Object.fromEntries(
      Object.entries(stored.entryPoints).map(([key, entryPoint]) => [
        key,
        entryPoint && { contentGroupIds: entryPoint.contentGroupIds.filter((id) => id in groups) },
      ]),
    ),
  }),
);

export const selectDiscoverContentGroups = createSelector(
  [selectContentEntryPointsState, selectNormalizedContentGroups],
  ({ entryPoints }, groups) =>
    (entryPoints.Discover?.contentGroupIds ?? []).flatMap((id) => {
      const group = groups[id];
      return group?.displayName ? [group] : [];
    }),
);

declare module "#/state/RootState" {
  interface EntitiesState {
    contentEntryPointsState: ReturnType<typeof contentEntryPointsReducer>;
  }
}
