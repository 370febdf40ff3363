import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import { signOut } from "#/state/signOut";

/** Picture addresses, by phrase id. null until they have been loaded. */
export type LabelImages = Record<string, string[]> | null;

const initialState = null as LabelImages;

const section = createSlice({
  name: "labelImages",
  initialState,
  reducers: {
    setLabelImages: {
      prepare: (payload?: { labelImages?: LabelImages }) => ({ payload }),
      reducer: (_state, { payload }: PayloadAction<{ labelImages?: LabelImages } | undefined>) =>
        payload?.labelImages ?? null,
    },
    fetchLabelImages() {},
  },
  extraReducers: (builder) => builder.addCase(signOut, () => null),
});

export const { setLabelImages, fetchLabelImages } = section.actions;
export const labelImagesReducer = section.reducer;

export const selectLabelImages = (state: RootState): LabelImages => state.entities.labelImages;

declare module "#/state/RootState" {
  interface EntitiesState {
    labelImages: ReturnType<typeof labelImagesReducer>;
  }
}
