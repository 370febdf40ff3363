import { useRef } from "react";
import { selectIsMdmLoggedIn } from "#/organization/accountSection";
import { useSignOut } from "#/account/authSection";
import { normalizeEmail } from "#/services/emailAddress";
import { reloadUserInfo } from "#/account/setup/reloadUserInfo";
import { rememberUser } from "#/account/setup/rememberUser";
import { useAppSelector } from "#/state/storeAccess";
import type { UserInfo } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import type { AppTextKey } from "#/texts/AppTextKey";
import { showNotice } from "#/texts/eventTexts";
import { alertGeneral } from "#/texts/generalAlert";
import { confirmAddress, setAddress } from "./emailRequests";

type OnCompleted = () => Promise<void> | void;

/** What happens with an address once its code is right: it is confirmed or, if it is new, becomes the user's. */
export function useAddressFollowUp(userInfo: UserInfo, onCompleted?: OnCompleted) {
  const isMdmLoggedIn = useAppSelector(selectIsMdmLoggedIn);
  const { signOutAndClearData } = useSignOut();

  /** The code that the address was confirmed or set with: it is used up, whatever fails after that. */
  const spentCode = useRef<string>(undefined);
  /** The one whose answer got lost: only the user's record tells what came of it. */
  const lostCode = useRef<string>(undefined);
  const isSpent = (code: string) => spentCode.current === code || lostCode.current === code;

  const reloadAndComplete = async () => {
    if (!(await reloadUserInfo())) throw new Error("The user's record could not be reloaded.");
    await onCompleted?.();
  };

  const confirm = async (email: string, code: string): Promise<undefined> => {
    if (spentCode.current !== code) {
      const answer = await confirmAddress(email, code);
      if (!answer.ok && answer.why === "unreachable") lostCode.current = code;
      const wasConfirmed = () => reloadUserInfo((user) => user.isEmailConfirmed === true);
      if (!answer.ok && !(lostCode.current === code && (await wasConfirmed()))) {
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
      const refusal = await setAddress(email, code);
      if (refusal || !isSameUser()) return refusal;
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
