import type { SignOutAndClearData } from "#/account/authSection";
import { getManagedAppConfig } from "#/account/sso/managedAppConfig";
import { getManagedLogin } from "#/account/sso/managedLogin";
import { isOnline, callLmrApi, Methods } from "#/services/backendClient";
import { ApiEndpoints } from "#/services/apiEndpoints";
import type { UserInfo } from "#/services/records";
import { checkStoredUser, type UserCheck } from "./fetchUserInfo";
import { unlessOffline } from "./offlineSession";
import { refreshTokensAtStartup } from "./refreshTokensAtStartup";
import { checkReturningUser } from "./returningUserCheck";
import type { HandleLoginResponse } from "./useHandleLoginResponse";
import type { CompleteLogin } from "./useLoginSuccess";

export interface StartupLoginSteps {
  hasEnteredApp: boolean;
  getStoredUser: () => UserInfo | null;
  completeLogin: CompleteLogin;
  handleLoginResponse: HandleLoginResponse;
  fetchOrganizations: (force: boolean) => Promise<void>;
  signOut: SignOutAndClearData;
  refreshAccountLater: () => void;
  refreshTokenLater: () => void;
  checkSessionOnceOnline: () => void;
}

/** Decides at the start of the app whether the user is signed in. */
export async function decideStartupLogin(steps: StartupLoginSteps): Promise<void> {
  const { hasEnteredApp } = steps;
  const returning = hasEnteredApp ? await checkReturningUser() : "expired";
  if (returning !== "expired") {
    if (await enterAsStoredUser(steps, returning)) {
      steps.refreshAccountLater();
      steps.refreshTokenLater();
    }
    return;
  }
  if (await signInManagedDevice(steps)) {
    if (hasEnteredApp) steps.refreshAccountLater();
    return;
  }
  const enterWithNewTokens = async () => {
    if (!(await enterAsStoredUser(steps, await unlessOffline(checkStoredUser())))) return;
    if (hasEnteredApp) steps.refreshAccountLater();
    else await steps.fetchOrganizations(true);
  };
  await refreshTokensAtStartup(enterWithNewTokens, steps.signOut, () => enterOnTrust(steps));
}

/** True when the backend has confirmed the user. */
async function enterAsStoredUser(
  steps: StartupLoginSteps,
  user: UserCheck | "offline",
): Promise<boolean> {
  if (typeof user === "object")
    return steps.completeLogin("returning", { userInfo: user, skipUserInfoFetch: true });
  if (user === "offline" || (user === "undecided" && !(await isOnline())))
    await enterOnTrust(steps);
  else steps.signOut("verifyLoginError");
  return false;
}

/** Without a network the stored session counts, and the app runs on what it has stored. */
async function enterOnTrust({ getStoredUser, completeLogin, ...steps }: StartupLoginSteps) {
  const userInfo = getStoredUser();
  if (userInfo) await completeLogin("returning", { userInfo, skipUserInfoFetch: true });
  steps.checkSessionOnceOnline();
}

/** True when the credentials that the device's management has set let the user in. */
async function signInManagedDevice(steps: StartupLoginSteps): Promise<boolean> {
  const login = getManagedLogin(await getManagedAppConfig());
  if (!login) return false;
  try {
    const response = await unlessOffline(
      callLmrApi(ApiEndpoints.login(), { method: Methods.POST, data: login, skipAuth: true }),
      // There may be no stored session to go on with.
      Infinity,
    );
    if (response === "offline") return false;
    const { username } = login;
    return !(await steps.handleLoginResponse(response, "MobileDeviceManagement", { username }))
      .isError;
  } catch {
    // The stored session, if there is one, comes next.
    return false;
  }
}
