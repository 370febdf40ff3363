import { useFocusEffect } from "@react-navigation/native";
import { useCallback, useEffect } from "react";
import { StyleSheet, View } from "react-native";
import type { RootState } from "#/state/RootState";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { selectCurrentClinic } from "#/organization/accountSection";
import { SessionLogStatusBanner } from "#/session_log/SessionLogStatusBanner";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { LibraryScrollView } from "../frame/LibraryScrollView";
import type { SearchOrigin } from "#/design/expandingSearch/searchOrigin";
import { useCardGrid } from "../items/iconSize";
import {
  fetchClinicPlaylists,
  selectClinicPlaylists,
  selectFetchingClinicPlaylists,
  selectFetchingPersonalPlaylists,
} from "../playlistsSection";
import { ClinicPlaylists } from "./ClinicPlaylists";
import { LibraryActions } from "./LibraryActions";
import { preloadLaterParts } from "./laterParts";
import { selectLibraryListItems, selectPersonalListItems } from "./libraryListItems";
import { YourLibrary } from "./YourLibrary";
import { YourPlaylists } from "./YourPlaylists";

export interface DashboardProps {
  scrollEnabled?: boolean;
  onSearch: (origin: SearchOrigin) => void;
}

const selectHasClinicContent = (state: RootState) =>
  selectCurrentClinic(state) !== null && selectClinicPlaylists(state).length > 0;

const selectIsFetching = (state: RootState) =>
  state.entities.contentGroupsState.isDataLoading ||
  state.ui.pendingYourLibraryRequests > 0 ||
  selectFetchingPersonalPlaylists(state) === true ||
  selectFetchingClinicPlaylists(state) === true;

/** The library itself: the user's lists, then those of the clinic. */
export function DashboardDeferredContent({ scrollEnabled = true, onSearch }: DashboardProps) {
  const dispatch = useAppDispatch();
  const canStar = useFeatureFlag({ appTextKey: "featureFlag_starredPlaylists" });
  const hasOwnContent = useAppSelector(
    (state) => (canStar ? selectLibraryListItems : selectPersonalListItems)(state).length > 0,
  );
  const hasContent = useAppSelector(selectHasClinicContent) || hasOwnContent;
  const isFetching = useAppSelector(selectIsFetching);
  const clinicId = useAppSelector(selectCurrentClinic)?.id;
  useFocusEffect(
    useCallback(() => {
      if (clinicId !== undefined) dispatch(fetchClinicPlaylists(clinicId));
    }, [dispatch, clinicId]),
  );
  useEffect(() => runAfterStartupCompletionInteractions(preloadLaterParts), []);
  const { buttonSize } = useCardGrid();
  const Own = canStar ? YourLibrary : YourPlaylists;

  return (
    <View style={styles.page}>
      <View style={styles.status}>
        <SessionLogStatusBanner />
      </View>
      <LibraryScrollView
        loading={!hasContent && isFetching}
        scrollEnabled={scrollEnabled}
        revealHeader={<LibraryActions onSearch={onSearch} showCreatePlaylist={hasContent} />}
        contentContainerStyle={styles.content}
      >
        <Own buttonSize={buttonSize} />
        <ClinicPlaylists buttonSize={buttonSize} />
      </LibraryScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: atomColors.N10White },
  status: { paddingHorizontal: designSystemSizes.layout.gutter },
  content: { paddingBottom: 32 },
});
