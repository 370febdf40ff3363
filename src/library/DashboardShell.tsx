import { useFocusEffect } from "@react-navigation/native";
import { useCallback } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { TabScreenHeaderText } from "#/design/text/AppText";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";
import { DashboardHeader } from "./DashboardHeader";
import { useDashboardSideMenu } from "./DashboardSideMenuContext";
import { HomeShortcuts } from "./HomeShortcuts";

/** The library home. Playlists and areas come with the library itself. */
export function DashboardShell() {
  const { closeMenu } = useDashboardSideMenu();

  useFocusEffect(useCallback(() => closeMenu, [closeMenu]));

  return (
    <View style={styles.page}>
      <DashboardHeader />
      <ScrollView contentContainerStyle={styles.content}>
        <TabScreenHeaderText style={styles.title}>
          {useAppText("yourLibrary_tabTitle")}
        </TabScreenHeaderText>
        <HomeShortcuts />
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  content: {
    ...pageColumn,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  title: { marginBottom: 24 },
});
