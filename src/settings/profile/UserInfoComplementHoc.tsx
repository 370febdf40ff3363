import { StackActions, useNavigation } from "@react-navigation/native";
import { useEffect } from "react";
import { addSnackbarMessage } from "#/core/state/snackbarSection";
import { useAppDispatch, useAppSelector } from "#/core/state/storeAccess";
import { selectUserInfo } from "#/organization/accountSection";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { UserInfoComplement } from "./UserInfoComplement";
import { useNeedsOrganization } from "./useNeedsOrganization";

/** The screen on which users fill in what their profile lacks. A clinic's shared account has no such profile. */
export function UserInfoComplementHoc() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const user = useAppSelector(selectUserInfo);
  const needsOrganization = useNeedsOrganization();
  const saved = useAppText("profileUpdated");
  const isClinicAccount = user?.isClinicAccount === true;

  useEffect(() => {
    if (isClinicAccount) navigation.dispatch(StackActions.replace(Routes.Profile));
  }, [isClinicAccount, navigation]);
  if (!user || isClinicAccount) return null;

  const complete = () => {
    // Back to the profile, also where an address opened this screen alone. Whoever went elsewhere meanwhile stays there.
    if (navigation.isFocused()) navigation.dispatch(StackActions.popTo(Routes.Profile));
    dispatch(addSnackbarMessage({ message: saved }));
  };
  return (
    <UserInfoComplement
      userInfo={user}
      shouldCollectOrganization={needsOrganization}
      onCompleted={complete}
    />
  );
}
