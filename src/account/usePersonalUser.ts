import { StackActions, useNavigation } from "@react-navigation/native";
import { useEffect } from "react";
import { useAppSelector } from "#/state/storeAccess";
import { selectUserInfo } from "#/organization/accountSection";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import type { UserInfo } from "#/services/records";

/** The user, for screens about personal data. Shared clinic accounts have none and are led to the profile. */
export function usePersonalUser(): UserInfo | null {
  const navigation = useNavigation<AppNavigation>();
  const user = useAppSelector(selectUserInfo);
  const isClinicAccount = user?.isClinicAccount === true;
  useEffect(() => {
    if (isClinicAccount) navigation.dispatch(StackActions.replace(Routes.Profile));
  }, [isClinicAccount, navigation]);
  return isClinicAccount ? null : user;
}
