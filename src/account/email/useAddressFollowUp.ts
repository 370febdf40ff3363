import { useRef } from "react";
import { selectIsMdmLoggedIn, useSignOut } from "#/account/authSection";
import { normalizeEmail } from "#/account/session/emailAddress";
import { reloadUserInfo } from "#/account/setup/reloadUserInfo";
import { rememberUser } from "#/account/setup/rememberUser";
import { addSnackbarMessage } from "#/state/snackbarSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import type { UserInfo } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { alertGeneral } from "#/texts/generalAlert";
import { confirmAddress, setAddress } from "./emailRequests";

type OnCompleted = () => Promise<void> | void;

/** What happens with an address once its code is right: it is confirmed or, if it is new, becomes the user's. */
export function useAddressFollowUp(userInfo: UserInfo, onCompleted?: OnCompleted) {
  const dispatch = useAppDispatch();
  const isMdmLoggedIn = useAppSelector(selectIsMdmLoggedIn);
  const { signOutAndClearData } = useSignOut();
  const signedOutReason = useAppText("userInfoComplement_emailChangedLogOutReason");

  /** The code that the address was confirmed or set with: it is used up, whatever fails after that. */
  const spentCode = useRef<string>(undefined);
  const isSpent = (code: string) => spentCode.current === code;

  const reloadAndComplete = async () => {
    if (!(await reloadUserInfo())) throw new Error("The user's record could not be reloaded.");
    await onCompleted?.();
  };

  const confirm = async (email: string, code: string): Promise<undefined> => {
    try {
      if (!isSpent(code)) {
        await confirmAddress(email, code);
        spentCode.current = code;
        amplitudeLogger.logAccountSetupEmailConfirmed();
      }
      await reloadAndComplete();
    } catch {
      await alertGeneral();
    }
  };

  const change = async (email: string, code: string): Promise<AppTextKey | undefined> => {
    if (!isSpent(code)) {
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
    dispatch(addSnackbarMessage({ message: signedOutReason }));
    return undefined;
  };

  const followUp = (code: string, email: string): Promise<AppTextKey | undefined> =>
    email === normalizeEmail(userInfo.email ?? "") ? confirm(email, code) : change(email, code);
  return { followUp, isSpent };
}
