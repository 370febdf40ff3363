import { useNavigation } from "@react-navigation/native";
import { useRef } from "react";
import { ErrorFeedbackKey } from "#/account/session/feedbackKeys";
import { getErrorFeedbackMessageKey } from "#/texts/failureTexts";
import { useHandleLoginResponse } from "#/account/session/useHandleLoginResponse";
import { useLeaveSignal } from "#/account/signIn/useLeaveSignal";
import { findUsableSso } from "#/account/sso/organizationSso";
import { setPersonalizationCompleted } from "#/state/settingsSection";
import { useAppDispatch } from "#/state/storeAccess";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { callLmrApi, Methods } from "#/services/backendClient";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import type { AppTextKey } from "#/texts/AppTextKey";

/** Registers an address and signs the new user in. Gives the text that explains a failure. */
export function useCreateAccount(email: string) {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const handleLoginResponse = useHandleLoginResponse();
  const leaveSignal = useLeaveSignal();
  /** The password of the account that this screen has made already, or may have made: answers get lost. */
  const madeWith = useRef<string>(undefined);

  const signIn = async (password: string, signal: AbortSignal) => {
    const response = await callLmrApi(ApiEndpoints.login(), {
      method: Methods.POST,
      data: { username: email, password },
      signal,
      skipAuth: true,
    });
    const beforeCompletion = async () => void dispatch(setPersonalizationCompleted(false));
    return (await handleLoginResponse(response, "onCreation", { beforeCompletion, signal }))
      .errorMessageKey;
  };

  const create = async (password: string, signal: AbortSignal) => {
    const response = await callLmrApi(ApiEndpoints.register(), {
      method: Methods.POST,
      data: { email, password, sendVerificationCode: false },
      signal,
      skipAuth: true,
    }).catch((error: unknown) => {
      madeWith.current = password;
      throw error;
    });
    if (response.ok) {
      madeWith.current = password;
      amplitudeLogger.logRegister("email");
      return signIn(password, signal);
    }
    const { errorFeedbackKey } = (await response.json()) as { errorFeedbackKey?: string };
    // The account was made a moment ago, but signing in failed.
    if (errorFeedbackKey === ErrorFeedbackKey.UserAlreadyExists && madeWith.current === password)
      return signIn(password, signal);
    if (errorFeedbackKey !== ErrorFeedbackKey.OrganizationSsoRequired)
      return getErrorFeedbackMessageKey(errorFeedbackKey);
    const config = await findUsableSso(email);
    const allowPasswordFallback = config ? !config.isForced : false;
    if (navigation.isFocused())
      navigation.navigate(Routes.OrganizationSsoLogin, { email, allowPasswordFallback });
    return undefined;
  };

  return (password: string): Promise<AppTextKey | undefined> =>
    create(password, leaveSignal()).catch(() => "clinicUnknownError");
}
