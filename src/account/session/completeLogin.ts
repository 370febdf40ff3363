/*
 * Turns a fetched user record into a signed-in state. The roles are awaited first; then the store,
 * the telemetry and the login source are filled in one go, and `loginSuccess` is dispatched after
 * them, so whatever reacts to it finds the user already in the store. Both helpers derive from the
 * source: one the method name that is logged, the other the two flags that are stored.
 */
import { loginSuccess } from "#/account/authSection";
import { setPersonalizationCompleted } from "#/state/settingsSection";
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
import type { LoginSource } from "./LoginSource";
import { fetchOwnTexts } from "#/texts/fetchOwnTexts";

/** Signs the holder of the stored tokens in. */
export async function completeLogin(source: LoginSource, user: UserInfo): Promise<void> {
  const { dispatch } = getStore();
  // A failed lookup counts as having no roles and doesn't stop the login. This is the only await
  // here, so nothing else runs between the dispatches below.
  const roles = await getUserRoles().catch(() => []);
  dispatch(setUserInfo(user));
  // Set before the tabs are drawn, since it decides which one opens first.
  if (isLiveTranslator(roles)) dispatch(setIsAllowedToUseLiveTranslate(true));
  UserProperties.accountType(user.isClinicAccount ? "clinic" : "personal");
  UserProperties.sharedAccountUsername(user.isClinicAccount ? user.username : undefined);
  // The field exists once the user has answered the question, with yes or no.
  dispatch(setPersonalizationCompleted("isHealthcareProfessional" in user));
  amplitudeLogger.logLogIn(methodOf(source, user));
  dispatch(setLoginSourceState(loginSourceState(source)));
  dispatch(loginSuccess());
  fetchOwnTexts(source === "returning");
}

/**
 * One source covers two methods, and only the user record tells them apart: a clinic account is
 * logged as "loginDetails", another as "email".
 */
function methodOf(source: LoginSource, user: UserInfo): string {
  if (source !== "loginDetailsOrEmail") return source;
  return user.isClinicAccount ? "loginDetails" : "email";
}

/**
 * A returning session keeps the flags already in the store, since "returning" doesn't tell how it
 * was first opened. Other sources set both anew: "organization-north" gives false and true,
 * "google" gives false twice.
 */
function loginSourceState(source: LoginSource) {
  const state = getStore().getState();
  const isReturning = source === "returning";
  return {
    isMdmLogin: isReturning ? selectIsMdmLoggedIn(state) : source === "MobileDeviceManagement",
    isOrganizationSsoLogin: isReturning
      ? selectIsOrganizationSsoLoggedIn(state)
      : source.startsWith("organization-"),
  };
}
