import { useNavigation } from "@react-navigation/native";
import { usePersonalUser } from "#/account/usePersonalUser";
import { returnTo } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { showNotice } from "#/texts/eventTexts";
import { UserInfoComplement } from "./UserInfoComplement";
import { useNeedsOrganization } from "./useNeedsOrganization";

/** The form for missing fields of the profile. */
export function UserInfoComplementHoc() {
  const navigation = useNavigation<AppNavigation>();
  const user = usePersonalUser();
  const needsOrganization = useNeedsOrganization();
  if (!user) return null;

  const complete = () => {
    // Returns to the profile, even if this screen was opened by its address. The user may have opened another screen
    // meanwhile.
    if (navigation.isFocused()) returnTo(navigation, Routes.Profile);
    showNotice("profileUpdated");
  };
  return (
    <UserInfoComplement
      userInfo={user}
      shouldCollectOrganization={needsOrganization}
      onCompleted={complete}
    />
  );
}
