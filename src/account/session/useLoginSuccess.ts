/*
 * Turns stored tokens into a signed-in state in the store. The returned function gets the user
 * record from its options or the backend, and only when it has one does it store the record and
 * the rights from the roles, report the account to telemetry and note how the login was made.
 * loginSuccess is dispatched last, so whoever reacts to it finds the record and the login source
 * already in the store. Without a record nothing is dispatched, and the caller gets false.
 */
import { useCallback } from "react";
import { loginSuccess } from "#/account/authSection";
import { setPersonalizationCompleted } from "#/state/settingsSection";
import { useAppDispatch } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { setIsAllowedToUseLiveTranslate } from "#/live_translate/liveTranslateSection";
import { getUserRoles, isLiveTranslator } from "#/organization/accountRoles";
import {
  selectIsMdmLoggedIn,
  selectIsOrganizationSsoLoggedIn,
  setLoginSourceState,
  setUserInfo,
} from "#/organization/accountSection";
import type { UserInfo } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { UserProperties } from "#/services/telemetry/userProperties";
import { fetchUserInfo } from "./fetchUserInfo";
import type { LoginSource } from "./LoginSource";

export interface LoginSuccessOptions {
  userInfo?: UserInfo | null;
  skipUserInfoFetch?: boolean;
}
export type CompleteLogin = (
  source: LoginSource,
  options?: LoginSuccessOptions,
) => Promise<boolean>;

/** Signs the holder of the stored tokens in. False when their user record can't be had. */
export function useLoginSuccess(): CompleteLogin {
  const dispatch = useAppDispatch();
  return useCallback(
    async (source, { userInfo, skipUserInfoFetch } = {}) => {
      // Started before the user record is fetched, so that both run at the same time. The catch is
      // attached right here, because the early return below never awaits this promise. Roles that
      // can't be read count as none.
      const storedRoles = getUserRoles().catch(() => []);
      // A record from the caller wins. With skipUserInfoFetch and no record, the login fails
      // without a request.
      const user = userInfo ?? (skipUserInfoFetch ? null : await fetchUserInfo());
      if (!user) return false;
      const roles = await storedRoles;
      dispatch(setUserInfo(user));
      // Known before the tabs appear: it decides which of them is the first.
      if (isLiveTranslator(roles)) dispatch(setIsAllowedToUseLiveTranslate(true));
      UserProperties.accountType(user.isClinicAccount ? "clinic" : "personal");
      // Passing undefined for a personal account keeps its username out of telemetry.
      UserProperties.sharedAccountUsername(user.isClinicAccount ? user.username : undefined);
      // Whoever answered the question has the field, whatever the answer was.
      dispatch(setPersonalizationCompleted("isHealthcareProfessional" in user));
      amplitudeLogger.logLogIn(methodOf(source, user));
      dispatch(setLoginSourceState(loginSourceState(source)));
      dispatch(loginSuccess());
      return true;
    },
    [dispatch],
  );
}

function methodOf(source: LoginSource, user: UserInfo): string {
  // A nurse with a clinic account who typed a password is logged as "loginDetails", a personal
  // account as "email". The other sources are logged under their own name.
  if (source !== "loginDetailsOrEmail") return source;
  return user.isClinicAccount ? "loginDetails" : "email";
}

function loginSourceState(source: LoginSource) {
  const state = getStore().getState();
  // A returning session doesn't say how it was first opened, so both flags keep the values already
  // in the store. Any other source sets them anew: "organization-x" gives false for MDM and true
  // for SSO.
  const isReturning = source === "returning";
  return {
    isMdmLogin: isReturning ? selectIsMdmLoggedIn(state) : source === "MobileDeviceManagement",
    isOrganizationSsoLogin: isReturning
      ? selectIsOrganizationSsoLoggedIn(state)
      : source.startsWith("organization-"),
  };
}
