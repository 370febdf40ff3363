import { useNavigation } from "@react-navigation/native";
import { usePersonalUser } from "#/account/usePersonalUser";
import { addSnackbarMessage } from "#/state/snackbarSection";
import { useAppDispatch } from "#/state/storeAccess";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { useAppText } from "#/texts/appText";
import { UserEmailSetupContent } from "./UserEmailSetupContent";

/** The screen on which the signed-in user confirms the recorded address. */
export function UserEmailSetupHoc() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const user = usePersonalUser();
  const verified = useAppText("emailVerified");
  if (!user) return null;

  const complete = () => {
    // Whoever went elsewhere meanwhile stays there.
    if (navigation.isFocused()) leaveScreen(navigation);
    dispatch(addSnackbarMessage({ message: verified }));
  };
  return <UserEmailSetupContent userInfo={user} requestConfirmationCode onCompleted={complete} />;
}
