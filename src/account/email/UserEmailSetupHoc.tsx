import { StackActions, useNavigation } from "@react-navigation/native";
import { useEffect } from "react";
import { addSnackbarMessage } from "#/core/state/snackbarSection";
import { useAppDispatch, useAppSelector } from "#/core/state/storeAccess";
import { selectUserInfo } from "#/organization/accountSection";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { UserEmailSetupContent } from "./UserEmailSetupContent";

/** The screen on which the signed-in user confirms the recorded address. */
export function UserEmailSetupHoc() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const user = useAppSelector(selectUserInfo);
  const verified = useAppText("emailVerified");
  const isClinicAccount = user?.isClinicAccount === true;

  useEffect(() => {
    if (isClinicAccount) navigation.dispatch(StackActions.replace(Routes.Profile));
  }, [isClinicAccount, navigation]);
  if (!user || isClinicAccount) return null;

  const complete = () => {
    // Whoever went elsewhere meanwhile stays there.
    if (navigation.isFocused()) leaveScreen(navigation);
    dispatch(addSnackbarMessage({ message: verified }));
  };
  return <UserEmailSetupContent userInfo={user} requestConfirmationCode onCompleted={complete} />;
}
