import { createSlice } from "@reduxjs/toolkit";
import { signOut } from "#/state/signOut";
import { getStore } from "#/state/storeHandle";
import type { RootState } from "#/state/RootState";
import { wait } from "#/platform/scheduling/wait";
import { endStoredSession } from "#/services/authTokenHandler";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import type { AppTextKey } from "#/texts/AppTextKey";

/** Never saved: every start decides afresh whether the stored session still holds. */
interface AuthState {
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

type SignOutAndClearData = (reasonKey?: AppTextKey) => void;

/** Signs out after this time even if the device's storage doesn't answer. */
const LONGEST_REMOVAL_MS = 1000;

/** Signs out. Removes the stored tokens first, so that the next start is signed out even if the app ends right now. */
export const signOutAndClearData: SignOutAndClearData = (reasonKey) => {
  const show = () => {
    getStore().dispatch(signOut(reasonKey));
    amplitudeLogger.logSignOut();
  };
  void Promise.race([endStoredSession(), wait(LONGEST_REMOVAL_MS)]).then(show, show);
};

const waysOut = { signOutAndClearData };
export const useSignOut = () => waysOut;

declare module "#/state/RootState" {
  interface RootState {
    auth: ReturnType<typeof authReducer>;
  }
}
