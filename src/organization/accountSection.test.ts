import { expect, it } from "vitest";
import type { RootState } from "#/state/RootState";
import type { Clinic, ContentGroup, YourLibraryItem } from "#/services/records";
import {
  accountReducer,
  initialAccountState,
  selectStarredContentGroupLabelIds,
  selectYourLibraryItems,
  setAvailableClinics,
} from "./accountSection";

const clinic = (id: number, username: string, isDeactivated = false) =>
  ({ id, username, isDeactivated }) as Clinic;

it.each([
  { fresh: [clinic(21, "North", true)], current: clinic(21, "North") },
  { fresh: [clinic(21, "North Ward")], current: clinic(21, "North Ward") },
  { fresh: [clinic(22, "North")], current: null },
])("binds the current clinic to the fresh list $fresh", ({ fresh, current }) => {
  const before = { ...initialAccountState, currentClinic: clinic(21, "North") };
  const state = accountReducer(before, setAvailableClinics(fresh));
  expect(state.currentClinic).toEqual(current);
  expect(state.availableClinics).toEqual(fresh);
});

const group = (id: number, labelIds: number[], childGroupIds: number[]) =>
  ({ id, sections: [{ labelIds, childGroupIds }] }) as ContentGroup;

function stateWith(yourLibraryItems: YourLibraryItem[]): RootState {
  return {
    account: { ...initialAccountState, yourLibraryItems },
    entities: {
      contentGroupsState: {
        normalizedContentGroups: {
          1: group(1, [101, 102], [2, 7]),
          2: group(2, [102, 103], [1]),
          3: group(3, [104, 101], []),
        },
      },
      playlists: { devicePlaylists: [{ id: 31 }], clinicPlaylists: [] },
    },
  } as unknown as RootState;
}

it("lists each phrase of the starred content once, even if groups contain each other", () => {
  const state = stateWith([
    { id: 1, contentGroupId: 2 },
    { id: 2, contentGroupId: 99 },
    { id: 3, contentGroupId: 3 },
  ]);
  expect(selectStarredContentGroupLabelIds(state)).toEqual([102, 103, 101, 104]);
});

it("leaves out library items whose content is missing", () => {
  const state = stateWith([
    { id: 1, playlistId: 31 },
    { id: 2, playlistId: 32 },
    { id: 3, contentGroupId: 99 },
    { id: 4, contentGroupId: 1 },
  ]);
  const items = selectYourLibraryItems(state);
  expect(items.map(({ id }) => id)).toEqual([1, 4]);
  expect(selectYourLibraryItems(state)).toBe(items);
});
