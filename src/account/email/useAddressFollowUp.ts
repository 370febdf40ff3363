import { useRef } from "react";
import { selectIsMdmLoggedIn } from "#/organization/accountSection";
import { useSignOut } from "#/account/authSection";
import { normalizeEmail } from "#/services/emailAddress";
import { reloadUserInfo } from "#/account/setup/reloadUserInfo";
import { rememberUser } from "#/organization/rememberUser";
import { useAppSelector } from "#/state/storeAccess";
import type { Answer } from "#/services/askBackend";
import type { UserInfo } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import type { AppTextKey } from "#/texts/AppTextKey";
import { showNotice } from "#/texts/eventTexts";
import { getFailureTextKey } from "#/texts/failureTexts";
import { alertGeneral } from "#/texts/generalAlert";
import { confirmAddress, setAddress } from "./emailRequests";

type OnCompleted = () => Promise<void> | void;

/** Runs after the right code: confirms the recorded address, or sets the new one. */
export function useAddressFollowUp(userInfo: UserInfo, onCompleted?: OnCompleted) {
  const isMdmLoggedIn = useAppSelector(selectIsMdmLoggedIn);
  const { signOutAndClearData } = useSignOut();

  /** The code that was used successfully. Later steps may fail, but it can't be sent again. */
  const spentCode = useRef<string>(undefined);
  /** The code whose answer was lost. The user's record shows whether it worked. */
  const lostCode = useRef<string>(undefined);
  const isSpent = (code: string) => spentCode.current === code || lostCode.current === code;

  /** Whether a change was made. If its answer was lost, the user's record is fetched to find out. */
  const wasDone = async (
    answer: Answer<void>,
    code: string,
    isShown: (user: UserInfo) => boolean,
  ): Promise<boolean> => {
    if (answer.ok) return true;
    if (answer.why === "unreachable") lostCode.current = code;
    return lostCode.current === code && reloadUserInfo(isShown);
  };

  const reloadAndComplete = async () => {
    if (!(await reloadUserInfo())) throw new Error("The user's record could not be reloaded.");
    await onCompleted?.();
  };

  const confirm = async (email: string, code: string): Promise<undefined> => {
    if (spentCode.current !== code) {
      const answer = await confirmAddress(email, code);
      if (!(await wasDone(answer, code, (user) => user.isEmailConfirmed === true))) {
        await alertGeneral();
        return;
      }
      spentCode.current = code;
      amplitudeLogger.logAccountSetupEmailConfirmed();
    }
    await reloadAndComplete().catch(alertGeneral);
  };

  const change = async (email: string, code: string): Promise<AppTextKey | undefined> => {
    if (spentCode.current !== code) {
      const isSameUser = rememberUser();
      const answer = await setAddress(email, code);
      const isTaken = (user: UserInfo) => normalizeEmail(user.email ?? "") === email;
      const isDone = await wasDone(answer, code, isTaken);
      if (!answer.ok && !isDone) return getFailureTextKey(answer);
      if (!isSameUser()) return undefined;
      spentCode.current = code;
      amplitudeLogger.logAccountSetupEmailChanged();
    }
    if (isMdmLoggedIn) {
      // The device signs in by itself, so the session goes on with the new address.
      await reloadAndComplete().catch(alertGeneral);
      return undefined;
    }
    signOutAndClearData();
    showNotice("userInfoComplement_emailChangedLogOutReason");
    return undefined;
  };

  const followUp = (code: string, email: string): Promise<AppTextKey | undefined> =>
    email === normalizeEmail(userInfo.email ?? "") ? confirm(email, code) : change(email, code);
  return { followUp, isSpent };
}
