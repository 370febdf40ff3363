import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import { selectCurrentOrganization } from "#/organization/accountSection";
import type { Organization } from "#/services/records";
import { signOut } from "#/state/signOut";
import type { NewTurn, SpokenTurn } from "./turns/SpokenTurn";

const MOST_KEPT = 10;

interface LiveTranslateState {
  /** The newest last. Routes refer to a turn by its id, `cycleId`. */
  turns: SpokenTurn[];
  isAllowedToUseLiveTranslate: boolean;
}

const initialState: LiveTranslateState = {
  turns: [],
  isAllowedToUseLiveTranslate: false,
};

const section = createSlice({
  name: "liveTranslate",
  initialState,
  reducers: {
    beginTurn(state, { payload }: PayloadAction<NewTurn>) {
      const others = state.turns.filter(({ id }) => id !== payload.id);
      const turn = { text: "", isHeard: false, isLogged: false, ...payload };
      state.turns = [...others, turn].slice(-MOST_KEPT);
    },
    changeTurn(
      state,
      { payload: { id, ...change } }: PayloadAction<Pick<SpokenTurn, "id"> & Partial<SpokenTurn>>,
    ) {
      state.turns = state.turns.map((turn) => (turn.id === id ? { ...turn, ...change } : turn));
    },
    dropTurn(state, { payload }: PayloadAction<SpokenTurn["id"]>) {
      state.turns = state.turns.filter(({ id }) => id !== payload);
    },
    setIsAllowedToUseLiveTranslate(state, { payload }: PayloadAction<boolean>) {
      state.isAllowedToUseLiveTranslate = payload;
    },
  },
  extraReducers: (builder) => builder.addCase(signOut, () => initialState),
});

export const { beginTurn, changeTurn, dropTurn, setIsAllowedToUseLiveTranslate } = section.actions;
export const liveTranslateReducer = section.reducer;

export const selectTurns = (state: RootState) => state.liveTranslate.turns;
export const selectTurn = (
  state: RootState,
  id: SpokenTurn["id"] | undefined,
): SpokenTurn | undefined => selectTurns(state).find((turn) => turn.id === id);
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
 * Whether the backend would refuse the user. False while the organization is unknown. The organization's permission
 * counts at once, even before the user's roles have been read.
 */
export function selectLacksLiveTranslate(state: RootState): boolean {
  const organization = selectCurrentOrganization(state);
  return !!organization && !isGrantedBy(organization) && !selectIsAllowedToUseLiveTranslate(state);
}

declare module "#/state/RootState" {
  interface RootState {
    liveTranslate: ReturnType<typeof liveTranslateReducer>;
  }
}
