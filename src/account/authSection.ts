import { createSlice } from "@reduxjs/toolkit";
import { signOut } from "#/state/signOut";
import { getStore } from "#/state/storeHandle";
import type { RootState } from "#/core/store";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import type { AppTextKey } from "#/texts/AppTextKey";

export {
  selectIsMdmLoggedIn,
  selectIsOrganizationSsoLoggedIn,
} from "#/organization/accountSection";

/** Never saved: every start decides afresh whether the stored session still holds. */
export interface AuthState {
  isSignedIn: boolean;
  signedOutReasonKey?: AppTextKey;
}

const initialState: AuthState = { isSignedIn: false };

const section = createSlice({
  name: "auth",
  initialState,
  reducers: {
    loginSuccess: (): AuthState => ({ isSignedIn: true }),
  },
  extraReducers: (builder) =>
    builder.addCase(signOut, (_state, { payload }) => ({
      isSignedIn: false,
      signedOutReasonKey: payload,
    })),
});

export const { loginSuccess } = section.actions;
export const authReducer = section.reducer;

export const selectIsSignedIn = (state: RootState) => state.auth.isSignedIn;
export const selectSignedOutReasonKey = (state: RootState) => state.auth.signedOutReasonKey;

export type SignOutAndClearData = (reasonKey?: AppTextKey) => void;

/** The way out for every control that signs out. */
export const signOutAndClearData: SignOutAndClearData = (reasonKey) => {
  getStore().dispatch(signOut(reasonKey));
  amplitudeLogger.logSignOut();
};

const waysOut = { signOutAndClearData };
export const useSignOut = () => waysOut;
