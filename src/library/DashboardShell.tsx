import { useFocusEffect, useNavigation } from "@react-navigation/native";
import { useCallback } from "react";
import { StyleSheet, View } from "react-native";
import type { AppNavigation } from "#/routes/params";
import { openInTab } from "#/routes/openInTab";
import { Routes, Tabs } from "#/routes/routes";
import { DashboardHeader } from "./DashboardHeader";
import { useDashboardSideMenu } from "./DashboardSideMenuContext";
import { Dashboard } from "./home/Dashboard";

/** The first screen of the home tab: the library under its header. */
export function DashboardShell() {
  const navigation = useNavigation<AppNavigation>();
  const { closeMenu, isMenuVisible } = useDashboardSideMenu();
  useFocusEffect(useCallback(() => closeMenu, [closeMenu]));
  const openSearch = useCallback(
    () => openInTab(navigation, Tabs.TabSearch, Routes.Search),
    [navigation],
  );
  return (
    <View style={styles.page}>
      <DashboardHeader />
      <Dashboard scrollEnabled={!isMenuVisible} onSearch={openSearch} />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
