import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useSignOut } from "#/account/authSection";
import { addSnackbarMessage } from "#/core/state/snackbarSection";
import { useAppDispatch } from "#/core/state/storeAccess";
import { foundAppTextMatch, useAppText } from "#/texts/appText";

/** What the sign-out buttons of the settings and the profile do. */
export function useSignOutByHand(): () => void {
  const dispatch = useAppDispatch();
  const { signOutAndClearData } = useSignOut();
  const { bottom: bottomOffset } = useSafeAreaInsets();
  const message = useAppText("verifyLoginError", { useDefaultLanguageFallback: false });
  return () => {
    signOutAndClearData();
    if (foundAppTextMatch(message)) dispatch(addSnackbarMessage({ message, bottomOffset }));
  };
}
