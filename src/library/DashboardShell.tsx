import { useFocusEffect } from "@react-navigation/native";
import { useCallback, useEffect } from "react";
import { StyleSheet, View } from "react-native";
import { selectHasEnteredApp, setHasEnteredApp } from "#/core/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/core/state/storeAccess";
import { NotHereYet } from "#/design/states/NotHereYet";
import { DashboardHeader } from "./DashboardHeader";
import { useDashboardSideMenu } from "./DashboardSideMenuContext";

/** The library home. Its content comes with the library itself. */
export function DashboardShell() {
  const dispatch = useAppDispatch();
  const hasEnteredApp = useAppSelector(selectHasEnteredApp);
  const { closeMenu } = useDashboardSideMenu();

  useEffect(() => {
    if (!hasEnteredApp) dispatch(setHasEnteredApp());
  }, [dispatch, hasEnteredApp]);
  useFocusEffect(useCallback(() => closeMenu, [closeMenu]));

  return (
    <View style={styles.page}>
      <DashboardHeader />
      <NotHereYet />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
