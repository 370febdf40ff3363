import { useCallback } from "react";
import { useSignOut } from "#/account/authSection";
import { useFetchOrganizationsAndRelatedInfo } from "#/organization/useFetchOrganizationsAndRelatedInfo";
import { setTokenDataInStorage } from "#/services/authTokenHandler";
import type { AuthResult } from "#/services/records";
import type { AppTextKey } from "#/texts/AppTextKey";
import { getErrorFeedbackMessageKey } from "./feedbackKeys";
import type { LoginSource } from "./LoginSource";
import { useLoginSuccess } from "./useLoginSuccess";

export interface LoginOutcome {
  isError: boolean;
  errorMessageKey?: AppTextKey;
}
export type HandleLoginResponse = (
  response: Response,
  source: LoginSource,
  beforeCompletion?: () => Promise<void>,
) => Promise<LoginOutcome>;

const refused = (errorMessageKey: AppTextKey): LoginOutcome => ({ isError: true, errorMessageKey });

/** The one way from the backend's answer to a sign-in, whatever its kind, to a signed-in user. */
export function useHandleLoginResponse(): HandleLoginResponse {
  const completeLogin = useLoginSuccess();
  const fetchOrganizations = useFetchOrganizationsAndRelatedInfo();
  const { signOutAndClearData } = useSignOut();

  return useCallback(
    async (response, source, beforeCompletion) => {
      const result = await readAuthResult(response);
      if (!result) return refused("genericError_withTryAgain");
      if (result.success !== true || response.status === 401)
        return refused(getErrorFeedbackMessageKey(result.errorFeedbackKey));
      const { token, refreshToken, tokenExpiryDate, roles } = result;
      // Without tokens nobody is signed in, whatever the answer claims.
      if (!token || !refreshToken || !tokenExpiryDate) return refused("genericError_withTryAgain");

      await setTokenDataInStorage(token, refreshToken, tokenExpiryDate, roles ?? []);
      await beforeCompletion?.();
      await fetchOrganizations(true);
      if (await completeLogin(source)) return { isError: false };
      signOutAndClearData("verifyLoginError");
      return refused("verifyLoginError");
    },
    [completeLogin, fetchOrganizations, signOutAndClearData],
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
