import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { ContentHighlight } from "#/services/records";
import { signOut } from "#/state/signOut";
import { fetchContentHighlights } from "#/texts/neighbourRequests";

export { fetchContentHighlights } from "#/texts/neighbourRequests";

export interface HighlightedContentLookup {
  contentGroups: Record<number, true>;
  phrases: Record<number, true>;
}

interface ContentHighlightState {
  /** The times at which highlights were first seen, by their id. */
  seenContentHighlights: Record<number, string>;
  contentHighlights: ContentHighlight[];
  packageMembershipById: Record<number, string[]>;
  highlightedContentLookup: HighlightedContentLookup;
  startDate: string;
  isFetching: boolean;
}

const initialState: ContentHighlightState = {
  seenContentHighlights: {},
  contentHighlights: [],
  packageMembershipById: {},
  highlightedContentLookup: { contentGroups: {}, phrases: {} },
  startDate: "",
  isFetching: true,
};

const section = createSlice({
  name: "contentHighlight",
  initialState,
  reducers: {
    setContentHighlights(
      state,
      {
        payload,
      }: PayloadAction<{
        contentHighlights: ContentHighlight[];
        packageMembershipById?: Record<number, string[]>;
        startDate: Date | string;
      }>,
    ) {
      state.contentHighlights = payload.contentHighlights;
      if (payload.packageMembershipById)
        state.packageMembershipById = payload.packageMembershipById;
      state.startDate = payload.startDate.toString();
      state.isFetching = false;
    },
    fetchContentHighlightsError(state) {
      state.isFetching = false;
    },
    setHighlightedContentLookup(state, { payload }: PayloadAction<HighlightedContentLookup>) {
      state.highlightedContentLookup = payload;
    },
    updateSeenContentHighlights(state, { payload }: PayloadAction<Record<number, Date | string>>) {
      state.seenContentHighlights = Object.fromEntries(
        Object.entries(payload).map(([id, moment]) => [id, moment.toString()]),
      );
    },
  },
  extraReducers: (builder) =>
    builder
      .addCase(fetchContentHighlights, (state) => {
        state.isFetching = true;
      })
      .addCase(signOut, () => initialState),
});

export const {
  setContentHighlights,
  fetchContentHighlightsError,
  setHighlightedContentLookup,
  updateSeenContentHighlights,
} = section.actions;
export const contentHighlightReducer = section.reducer;

export const selectContentHighlightsRaw = (state: RootState) =>
  state.contentHighlight.contentHighlights;
export const selectHighlightedContentLookup = (state: RootState) =>
  state.contentHighlight.highlightedContentLookup;
export const selectSeenContentHighlights = (state: RootState) =>
  state.contentHighlight.seenContentHighlights;

declare module "#/state/RootState" {
  interface RootState {
    contentHighlight: ReturnType<typeof contentHighlightReducer>;
  }
}
