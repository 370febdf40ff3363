import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/core/store";
import { selectCurrentOrganization } from "#/organization/accountSection";
import type { Organization } from "#/services/records";
import { signOut } from "#/state/signOut";

interface LiveTranslateState {
  /** The text of the current turn in the live-translate tab. */
  textToLiveTranslate: string;
  /** The same in the reply to a phrase. */
  replyTextToLiveTranslate: string;
  isAllowedToUseLiveTranslate: boolean;
}

const initialState: LiveTranslateState = {
  textToLiveTranslate: "",
  replyTextToLiveTranslate: "",
  isAllowedToUseLiveTranslate: false,
};

const section = createSlice({
  name: "liveTranslate",
  initialState,
  reducers: {
    setTextToLiveTranslate(state, { payload }: PayloadAction<string>) {
      state.textToLiveTranslate = payload;
    },
    setReplyTextToLiveTranslate(state, { payload }: PayloadAction<string>) {
      state.replyTextToLiveTranslate = payload;
    },
    setIsAllowedToUseLiveTranslate(state, { payload }: PayloadAction<boolean>) {
      state.isAllowedToUseLiveTranslate = payload;
    },
  },
  extraReducers: (builder) => builder.addCase(signOut, () => initialState),
});

export const {
  setTextToLiveTranslate,
  setReplyTextToLiveTranslate,
  setIsAllowedToUseLiveTranslate,
} = section.actions;
export const liveTranslateReducer = section.reducer;

export const selectTextToLiveTranslate = (state: RootState) =>
  state.liveTranslate.textToLiveTranslate;
export const selectReplyTextToLiveTranslate = (state: RootState) =>
  state.liveTranslate.replyTextToLiveTranslate;
export const selectIsAllowedToUseLiveTranslate = (state: RootState) =>
  state.liveTranslate.isAllowedToUseLiveTranslate;

const isGrantedBy = (organization: Organization): boolean =>
  !!organization.permissions?.includes("AccessLiveTranslate");

/** Whether live translation is offered at all: a team without the permission doesn't see it. */
export function selectShowLiveTranslateTab(state: RootState): boolean {
  const organization = selectCurrentOrganization(state);
  return (
    selectIsAllowedToUseLiveTranslate(state) ||
    !organization ||
    organization.type === "Personal" ||
    isGrantedBy(organization)
  );
}

/**
 * Whether the backend would refuse. As long as the organization isn't known, nobody can tell. What it grants
 * counts at once, also before the roles have been read.
 */
export function selectLacksLiveTranslate(state: RootState): boolean {
  const organization = selectCurrentOrganization(state);
  return !!organization && !isGrantedBy(organization) && !selectIsAllowedToUseLiveTranslate(state);
}
