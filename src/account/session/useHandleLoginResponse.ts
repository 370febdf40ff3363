import { useCallback } from "react";
import { useSignOut } from "#/account/authSection";
import { signOut } from "#/state/signOut";
import { useAppDispatch } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { selectUserInfo } from "#/organization/accountSection";
import { useFetchOrganizationsAndRelatedInfo } from "#/organization/useFetchOrganizationsAndRelatedInfo";
import { setTokenDataInStorage } from "#/services/authTokenHandler";
import type { AuthResult, UserInfo } from "#/services/records";
import type { AppTextKey } from "#/texts/AppTextKey";
import { getErrorFeedbackMessageKey } from "#/texts/failureTexts";
import { fetchUserInfo } from "./fetchUserInfo";
import type { LoginSource } from "./LoginSource";
import { useLoginSuccess } from "./useLoginSuccess";

export interface LoginOutcome {
  isError: boolean;
  errorMessageKey?: AppTextKey;
}
export type HandleLoginResponse = (
  response: Response,
  source: LoginSource,
  options?: {
    /** Runs once the tokens are stored. */
    beforeCompletion?: () => Promise<void>;
    /** Whose sign-in it is, where the app signs in by itself: their stored account then stays. */
    username?: string;
    /** Ends the sign-in at any point before its end, as when the user goes back. */
    signal?: AbortSignal;
  },
) => Promise<LoginOutcome>;

const givenUp: LoginOutcome = { isError: false };
const refused = (errorMessageKey: AppTextKey): LoginOutcome => ({ isError: true, errorMessageKey });

/** The one way from the backend's answer to a sign-in, whatever its kind, to a signed-in user. */
export function useHandleLoginResponse(): HandleLoginResponse {
  const dispatch = useAppDispatch();
  const completeLogin = useLoginSuccess();
  const fetchOrganizations = useFetchOrganizationsAndRelatedInfo();
  const { signOutAndClearData } = useSignOut();

  return useCallback(
    async (response, source, { beforeCompletion, username, signal } = {}) => {
      const result = await readAuthResult(response);
      if (!result) return refused("genericError_withTryAgain");
      if (result.success !== true || response.status === 401)
        return refused(getErrorFeedbackMessageKey(result.errorFeedbackKey));
      const { token, refreshToken, tokenExpiryDate, roles } = result;
      // Without tokens nobody is signed in, whatever the answer claims.
      if (!token || !refreshToken || !tokenExpiryDate) return refused("genericError_withTryAgain");
      if (signal?.aborted) return givenUp;

      const former = selectUserInfo(getStore().getState());
      // A session that never ended properly, such as another user's on a managed device.
      if (former && !isLoginOf(former, username)) dispatch(signOut());
      // At once, so that nothing of it meets the next sign-in.
      const giveUp = () => void dispatch(signOut());
      signal?.addEventListener("abort", giveUp);
      const begin = async () => {
        await setTokenDataInStorage(token, refreshToken, tokenExpiryDate, roles ?? []);
        await beforeCompletion?.();
        await fetchOrganizations(true);
        return fetchUserInfo();
      };
      // The end of a sign-in takes its screen away too.
      const userInfo = await begin().finally(() => signal?.removeEventListener("abort", giveUp));
      if (signal?.aborted) return givenUp;
      if (await completeLogin(source, { userInfo, skipUserInfoFetch: true }))
        return { isError: false };
      signOutAndClearData("verifyLoginError");
      return refused("verifyLoginError");
    },
    [dispatch, completeLogin, fetchOrganizations, signOutAndClearData],
  );
}

async function readAuthResult(response: Response): Promise<AuthResult | null> {
  try {
    const body = (await response.json()) as
      | (AuthResult & { authResult?: AuthResult | null })
      | null;
    return body?.authResult ?? body;
  } catch {
    return null;
  }
}

function isLoginOf(user: UserInfo, username?: string): boolean {
  const name = username?.toLowerCase();
  return [user.username, user.email].some((own) => !!own && own.trim().toLowerCase() === name);
}
