/*
 * Registers an address with a password and then opens a session with the same pair. If the answer
 * to the registration is lost, the password is remembered, so that a repeated attempt which finds
 * the address taken can go on to sign in. If the organization requires its own sign-on, the user
 * is sent to that screen. The returned function gives a text key for the caller to show, or
 * undefined when it has none.
 */
import { useNavigation } from "@react-navigation/native";
import { useRef } from "react";
import { getFailureTextKey } from "#/texts/failureTexts";
import { openSession } from "#/account/session/openSession";
import { useLeaveSignal } from "#/account/signIn/useLeaveSignal";
import { findUsableSso } from "#/account/sso/organizationSso";
import { setPersonalizationCompleted } from "#/state/settingsSection";
import { useAppDispatch } from "#/state/storeAccess";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { readNothing } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import type { AppTextKey } from "#/texts/AppTextKey";

/** Registers an address and signs the new user in. Gives the key of the error text if that fails. */
export function useCreateAccount(email: string) {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const leaveSignal = useLeaveSignal();
  /** Set once the account has been made, or may have been, since the answer was lost. */
  const madeWith = useRef<string>(undefined);

  const signIn = async (password: string, signal: AbortSignal) => {
    const data = { username: email, password };
    const request = { address: ApiEndpoints.login(), data, source: "onCreation" } as const;
    const outcome = await openSession(request, {
      signal,
      // Marks the personalization as still to be done before the session is completed, so the new
      // user does not enter with an older setting. The void drops the result of the dispatch.
      beforeCompletion: () => void dispatch(setPersonalizationCompleted(false)),
    });
    return outcome.why === "unreachable" ? "clinicUnknownError" : outcome.errorMessageKey;
  };

  return async (password: string): Promise<AppTextKey | undefined> => {
    // Taken once per attempt and used for both the registration and the login that follows.
    const signal = leaveSignal();
    const answer = await askBackend(ApiEndpoints.register(), readNothing, {
      method: Methods.POST,
      data: { email, password, sendVerificationCode: false },
      signal,
      skipAuth: true,
    });
    if (answer.ok) {
      // Logged for a confirmed registration, not for an account recognized by a repeated attempt.
      amplitudeLogger.logRegister("email");
    } else if (answer.why !== "refused") {
      // Without a refusal from the backend, the account may exist already, and the next attempt
      // needs this password to recognize it.
      madeWith.current = password;
      return "clinicUnknownError";
    }
    // If the first answer was lost and the same password is sent again, UserAlreadyExists means
    // that the first request had worked. With a different password it is reported as an ordinary
    // failure.
    const wasMadeBefore =
      !answer.ok && answer.key === "UserAlreadyExists" && madeWith.current === password;
    if (answer.ok || wasMadeBefore) {
      // Also needed after a clear success: if the login fails now, the next attempt meets
      // UserAlreadyExists and must still get through to signIn.
      madeWith.current = password;
      return signIn(password, signal);
    }
    if (answer.key !== "OrganizationSsoRequired") return getFailureTextKey(answer);
    const config = await findUsableSso(email);
    // Without a usable configuration the password is not offered, because the backend has just
    // insisted on the organization's sign-on.
    const allowPasswordFallback = config ? !config.isForced : false;
    // The lookup takes time, and a user who has gone to another screen meanwhile should not be
    // pulled away from it.
    if (navigation.isFocused())
      navigation.navigate(Routes.OrganizationSsoLogin, { email, allowPasswordFallback });
    return undefined;
  };
}
