import {
  createAction,
  createSelector,
  createSlice,
  original,
  type PayloadAction,
} from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import { selectDevicePlaylists } from "#/library/playlistsSection";
import type {
  Clinic,
  ContentGroup,
  CustomInterpreterServiceType,
  InterpreterService,
  Organization,
  PublicPackage,
  UserInfo,
  YourLibraryItem,
} from "#/services/records";
import { signOut } from "#/state/signOut";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";
import { setPublicPackages } from "#/texts/neighbourRequests";
import { sameData } from "#/texts/sameData";
import { collectStarredLabelIds } from "./starredLabelIds";

export {
  fetchPublicPackages,
  fetchSelectedPackageKeys,
  setPublicPackages,
} from "#/texts/neighbourRequests";

/** The member of staff and their places of work, as the backend knows them. */
interface AccountState {
  availableClinics: Clinic[];
  currentClinic: Clinic | null;
  availableOrganizations: Organization[];
  organization: Organization | null;
  userInfo: UserInfo | null;
  publicPackages: PublicPackage[];
  /** Null: the user has made no choice, and the defaults apply. */
  selectedPackageKeys: string[] | null;
  /**
   * True once the package choice was read after the sign-in, or reading it has failed. Loading content waits for it.
   */
  hasResolvedSelectedPackageKeysFromAccount: boolean;
  interpreterServices: InterpreterService[];
  customInterpreterServiceTypes: CustomInterpreterServiceType[];
  yourLibraryItems: YourLibraryItem[];
  /** Whether the library was fetched. Until then an empty one isn't shown as empty. */
  isYourLibraryKnown?: boolean;
  userFeatureFlags: Record<string, boolean>;
  isMdmLogin: boolean;
  isOrganizationSsoLogin: boolean;
}

export const initialAccountState: AccountState = {
  availableClinics: [],
  currentClinic: null,
  availableOrganizations: [],
  organization: null,
  userInfo: null,
  publicPackages: [],
  selectedPackageKeys: null,
  hasResolvedSelectedPackageKeysFromAccount: false,
  interpreterServices: [],
  customInterpreterServiceTypes: [],
  yourLibraryItems: [],
  userFeatureFlags: {},
  isMdmLogin: false,
  isOrganizationSsoLogin: false,
};

const section = createSlice({
  name: "account",
  initialState: initialAccountState,
  reducers: {
    // An unchanged choice isn't saved again: that would overwrite a newer one from another tab.
    setCurrentClinic(state, { payload }: PayloadAction<Clinic | null>) {
      if (!sameData(original(state)?.currentClinic, payload)) state.currentClinic = payload;
    },
    /** Updates the current clinic if it was renamed, and clears it if it is gone. */
    setAvailableClinics(state, { payload }: PayloadAction<Clinic[]>) {
      const current = state.currentClinic;
      if (current) {
        const fresh = payload.find(({ id }) => id === current.id);
        if (!fresh) state.currentClinic = null;
        else if (fresh.username !== current.username) state.currentClinic = fresh;
      }
      state.availableClinics = payload;
    },
    setOrganization(state, { payload }: PayloadAction<Organization | null>) {
      if (!sameData(original(state)?.organization, payload)) state.organization = payload;
    },
    setAvailableOrganizations(state, { payload }: PayloadAction<Organization[]>) {
      state.availableOrganizations = payload;
    },
    setUserInfo(state, { payload }: PayloadAction<UserInfo | null>) {
      if (state.userInfo && payload && state.userInfo.id !== payload.id)
        state.userFeatureFlags = {};
      state.userInfo = payload;
    },
    setSelectedPackageKeys(state, { payload }: PayloadAction<string[] | null>) {
      state.selectedPackageKeys = payload;
    },
    markSelectedPackageKeysResolvedFromAccount(state) {
      state.hasResolvedSelectedPackageKeysFromAccount = true;
    },
    setInterpreterServices(state, { payload }: PayloadAction<InterpreterService[]>) {
      state.interpreterServices = payload;
    },
    setCustomInterpreterServiceTypes(
      state,
      { payload }: PayloadAction<CustomInterpreterServiceType[]>,
    ) {
      state.customInterpreterServiceTypes = payload;
    },
    setUserFeatureFlags(state, { payload }: PayloadAction<Record<string, boolean>>) {
      state.userFeatureFlags = payload;
    },
    setYourLibraryItems(state, { payload }: PayloadAction<YourLibraryItem[]>) {
      state.yourLibraryItems = payload;
      state.isYourLibraryKnown = true;
    },
    addYourLibraryItem(state, { payload }: PayloadAction<YourLibraryItem>) {
      if (!state.yourLibraryItems.some(({ id }) => id === payload.id))
        state.yourLibraryItems.push(payload);
    },
    removeYourLibraryItem(state, { payload }: PayloadAction<YourLibraryItem["id"]>) {
      state.yourLibraryItems = state.yourLibraryItems.filter(({ id }) => id !== payload);
    },
    setLoginSourceState(
      state,
      { payload }: PayloadAction<{ isMdmLogin: boolean; isOrganizationSsoLogin: boolean }>,
    ) {
      state.isMdmLogin = payload.isMdmLogin;
      state.isOrganizationSsoLogin = payload.isOrganizationSsoLogin;
    },
  },
  extraReducers: (builder) =>
    builder
      .addCase(setPublicPackages, (state, { payload }) => {
        // An empty list would hide nearly all content.
        if (payload.length > 0) state.publicPackages = payload;
      })
      .addCase(signOut, () => initialAccountState),
});

export const {
  setCurrentClinic,
  setAvailableClinics,
  setOrganization,
  setAvailableOrganizations,
  setUserInfo,
  setSelectedPackageKeys,
  markSelectedPackageKeysResolvedFromAccount,
  setInterpreterServices,
  setCustomInterpreterServiceTypes,
  setUserFeatureFlags,
  setYourLibraryItems,
  addYourLibraryItem,
  removeYourLibraryItem,
  setLoginSourceState,
} = section.actions;
export const accountReducer = section.reducer;

// Requests that `accountSaga` handles.
export const persistSelectedPackageKeys = createAction<string[] | null>(
  "account/persistSelectedPackageKeys",
);
export const fetchInterpreterServices = createAction<Organization["id"]>(
  "account/fetchInterpreterServices",
);
export const fetchCustomInterpreterServiceTypes = createAction<Organization["id"]>(
  "account/fetchCustomInterpreterServiceTypes",
);
export const fetchUserFeatureFlags = createAction("account/fetchUserFeatureFlags");
export const fetchYourLibraryItems = createAction("account/fetchYourLibraryItems");
export const fetchYourLibraryItemsFinished = createAction("account/fetchYourLibraryItemsFinished");
/** `onComplete` is called after this fetch, or after the one that is already running. */
export const fetchOrganizationsRequested = createAction<{
  source: string;
  onComplete?: () => void;
}>("account/fetchOrganizationsRequested");
export const fetchUserInfoRequested = createAction<{ source: string }>(
  "account/fetchUserInfoRequested",
);

/** Until its record arrives, the library entry of a new playlist has a negative id from the app. */
export const isIdMadeHere = (id: YourLibraryItem["id"]): boolean =>
  typeof id === "number" && id < 0;

export const selectCurrentClinic = (state: RootState) => state.account.currentClinic;
export const selectUserInfo = (state: RootState) => state.account.userInfo;
/** Also the key of the user's records on the device. */
export const selectUserId = (state: RootState): string | undefined => {
  const { userInfo } = state.account;
  return userInfo ? String(userInfo.id) : undefined;
};
export const selectAvailableClinics = (state: RootState) => state.account.availableClinics;
export const selectCurrentOrganization = (state: RootState) => state.account.organization;
export const selectAvailableOrganizations = (state: RootState) =>
  state.account.availableOrganizations;
export const selectInterpreterServices = (state: RootState) => state.account.interpreterServices;
export const selectCustomInterpreterServiceTypes = (state: RootState) =>
  state.account.customInterpreterServiceTypes;
export const selectYourLibraryItemsRaw = (state: RootState) => state.account.yourLibraryItems;
export const selectIsMdmLoggedIn = (state: RootState) => state.account.isMdmLogin ?? false;
export const selectIsOrganizationSsoLoggedIn = (state: RootState) =>
  state.account.isOrganizationSsoLogin ?? false;

/** A clinic's shared account can't edit the clinic's lists. */
export const selectCanEditCurrentClinicPlaylists = (state: RootState): boolean =>
  selectCurrentClinic(state)?.role === "Admin" && selectUserInfo(state)?.isClinicAccount === false;

/** The library items whose content is on the device. */
export const selectYourLibraryItems = createSelector(
  [selectYourLibraryItemsRaw, selectNormalizedContentGroups, selectDevicePlaylists],
  (items, contentGroups, playlists): YourLibraryItem[] =>
    items.filter(
      ({ contentGroupId, playlistId }) =>
        (contentGroupId && contentGroups[contentGroupId]) ||
        playlists.some(({ id }) => id === playlistId),
    ),
);

const selectStarredContentGroupsRaw = createSelector(
  [selectYourLibraryItemsRaw, selectNormalizedContentGroups],
  (items, contentGroups): ContentGroup[] =>
    items.flatMap(({ contentGroupId }) => {
      const group = contentGroupId ? contentGroups[contentGroupId] : undefined;
      return group ? [group] : [];
    }),
);

/** All phrases in the starred content, nested groups included. */
export const selectStarredContentGroupLabelIds = createSelector(
  [selectStarredContentGroupsRaw, selectNormalizedContentGroups],
  collectStarredLabelIds,
);

declare module "#/state/RootState" {
  interface RootState {
    account: ReturnType<typeof accountReducer>;
  }
}
