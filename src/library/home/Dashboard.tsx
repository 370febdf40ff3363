import { memo, startTransition, useEffect, useState } from "react";
import { StyleSheet, View } from "react-native";
import type { RootState } from "#/state/RootState";
import { atomColors } from "#/design/tokens/atomColors";
import { selectYourLibraryItemsRaw } from "#/organization/accountSection";
import { whenIdle } from "#/platform/scheduling";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { hasStartupCompleted, runAfterStartupCompletion } from "#/state/startupCompletion";
import { useAppSelector } from "#/state/storeAccess";
import { selectFilteredContentGroups } from "#/texts/contentGroupsSection";
import { LibraryLoadingIndicator } from "../frame/LibraryLoadingIndicator";
import { selectClinicPlaylistsRaw, selectDevicePlaylistsRaw } from "../playlistsSection";
import { DashboardDeferredContent, type DashboardProps } from "./DashboardDeferredContent";

const selectHasStoredContent = (state: RootState) =>
  selectFilteredContentGroups(state).length > 0 ||
  selectYourLibraryItemsRaw(state).length > 0 ||
  selectDevicePlaylistsRaw(state).length > 0 ||
  selectClinicPlaylistsRaw(state).length > 0;

/** The library's home. Without stored content it waits until the start-up is complete. */
export const Dashboard = memo(function Dashboard(props: DashboardProps) {
  const hasEnteredApp = useAppSelector(selectHasEnteredApp);
  const hasStoredContent = useAppSelector(selectHasStoredContent);
  const isDeferred = hasEnteredApp && !hasStoredContent && !hasStartupCompleted();
  const [isRevealed, setIsRevealed] = useState(!isDeferred);

  useEffect(() => {
    if (isRevealed) return;
    const reveal = () => startTransition(() => setIsRevealed(true));
    return isDeferred ? runAfterStartupCompletion(reveal) : whenIdle(reveal);
  }, [isDeferred, isRevealed]);

  if (isRevealed) return <DashboardDeferredContent {...props} />;
  return (
    <View style={styles.page}>
      <LibraryLoadingIndicator />
    </View>
  );
});

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: atomColors.N10White } });
