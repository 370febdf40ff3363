import { useNavigation } from "@react-navigation/native";
import { usePersonalUser } from "#/account/usePersonalUser";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { showNotice } from "#/texts/eventTexts";
import { UserEmailSetupContent } from "./UserEmailSetupContent";

/** The screen on which the signed-in user confirms the recorded address. */
export function UserEmailSetupHoc() {
  const navigation = useNavigation<AppNavigation>();
  const user = usePersonalUser();
  if (!user) return null;

  const complete = () => {
    // The user may have opened another screen meanwhile.
    if (navigation.isFocused()) leaveScreen(navigation);
    showNotice("emailVerified");
  };
  return <UserEmailSetupContent userInfo={user} requestConfirmationCode onCompleted={complete} />;
}
