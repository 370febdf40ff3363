import { createSlice, original, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { ContentGroup } from "#/services/records";
import { signOut } from "#/state/signOut";
import { sameData } from "./sameData";

export const ContentGroupType = {
  Playlist: "Playlist",
  Area: "Area",
  Module: "Module",
  Branch: "Branch",
} as const satisfies {
  [Type in ContentGroup["type"]]: Type;
};
export type ContentGroupType = ContentGroup["type"];

export type ContentGroupsById = Record<number, ContentGroup>;
export type PackageMembershipById = Record<number, string[]>;

interface ContentGroupsState {
  /** The backend's lists, by `getContentGroupCacheKey`. Lists of earlier versions have the culture alone as key. */
  contentGroups: Record<string, ContentGroup[]>;
  packageMembershipById: PackageMembershipById;
  /** The visible groups, with their visible content. */
  normalizedContentGroups: ContentGroupsById;
  filteredContentGroups: ContentGroup[];
  isDataLoading: boolean;
  countryCode?: string;
}

const initialState: ContentGroupsState = {
  contentGroups: {},
  packageMembershipById: {},
  normalizedContentGroups: {},
  filteredContentGroups: [],
  isDataLoading: true,
};

const getContentGroupCacheKey = (culture: string, countryCode?: string): string =>
  `${culture}|${countryCode ?? "unknown-country"}`;

export function getCachedContentGroups(
  contentGroups: Record<string, ContentGroup[]> | undefined,
  culture: string,
  countryCode?: string,
): ContentGroup[] | undefined {
  return contentGroups?.[getContentGroupCacheKey(culture, countryCode)] ?? contentGroups?.[culture];
}

const section = createSlice({
  name: "contentGroups",
  initialState,
  reducers: {
    setContentGroups(
      state,
      {
        payload,
      }: PayloadAction<{ contentGroups: ContentGroup[]; culture: string; countryCode?: string }>,
    ) {
      state.contentGroups[getContentGroupCacheKey(payload.culture, payload.countryCode)] =
        payload.contentGroups;
      if (payload.countryCode === undefined) delete state.countryCode;
      else state.countryCode = payload.countryCode;
    },
    setNormalizedContentGroups(
      state,
      { payload }: PayloadAction<{ normalizedContentGroups: ContentGroupsById }>,
    ) {
      const shown = original(state)?.normalizedContentGroups;
      if (!sameData(shown, payload.normalizedContentGroups)) {
        state.normalizedContentGroups = payload.normalizedContentGroups;
      }
      state.isDataLoading = false;
    },
    setContentGroupPackageMembership(
      state,
      { payload }: PayloadAction<{ packageMembershipById: PackageMembershipById }>,
    ) {
      state.packageMembershipById = payload.packageMembershipById;
    },
    setFilteredContentGroups(
      state,
      { payload }: PayloadAction<{ filteredContentGroups: ContentGroup[] }>,
    ) {
      const shown = original(state)?.filteredContentGroups;
      if (!sameData(shown, payload.filteredContentGroups))
        state.filteredContentGroups = payload.filteredContentGroups;
    },
    fetchContentGroups(state, _action: PayloadAction<{ locale: string; retryCount?: number }>) {
      state.isDataLoading = true;
    },
    fetchContentGroupsError(state) {
      state.isDataLoading = false;
    },
  },
  extraReducers: (builder) => builder.addCase(signOut, () => initialState),
});

export const {
  setContentGroups,
  setNormalizedContentGroups,
  setContentGroupPackageMembership,
  setFilteredContentGroups,
  fetchContentGroups,
  fetchContentGroupsError,
} = section.actions;
export const contentGroupsReducer = section.reducer;

export const selectContentGroupsState = (state: RootState): ContentGroupsState =>
  state.entities.contentGroupsState;
export const selectNormalizedContentGroups = (state: RootState): ContentGroupsById =>
  selectContentGroupsState(state).normalizedContentGroups;
export const selectFilteredContentGroups = (state: RootState): ContentGroup[] =>
  selectContentGroupsState(state).filteredContentGroups;

declare module "#/state/RootState" {
  interface EntitiesState {
    contentGroupsState: ReturnType<typeof contentGroupsReducer>;
  }
}
