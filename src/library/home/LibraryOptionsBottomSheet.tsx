import ArrowDownUp from "lucide-react-native/icons/arrow-down-up";
import LayoutGrid from "lucide-react-native/icons/layout-grid";
import List from "lucide-react-native/icons/list";
import { useRef } from "react";
import { StyleSheet, View } from "react-native";
import type { RootState } from "#/state/RootState";
import { PlainMenuItem } from "#/design/cards/PlainMenuItem";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { MaybeBottomSheetMaybeModal } from "#/design/sheets/MaybeBottomSheetMaybeModal";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import {
  selectLibraryDisplayMode,
  setLibraryDisplayMode,
} from "#/discovery/personalizationSection";
import {
  selectCanEditCurrentClinicPlaylists,
  selectYourLibraryItems,
} from "#/organization/accountSection";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import {
  selectLibraryManagement,
  setLibraryManagement,
  setLibraryOptionsSection,
} from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { selectClinicPlaylists } from "../playlistsSection";

function selectCanCustomizeOrder(state: RootState): boolean {
  const { sortingYourLibraryActive, sortingClinicPlaylistsActive } = selectLibraryManagement(state);
  return state.ui.libraryOptionsSection === "clinic"
    ? !sortingClinicPlaylistsActive &&
        selectCanEditCurrentClinicPlaylists(state) &&
        selectClinicPlaylists(state).length > 1
    : !sortingYourLibraryActive && selectYourLibraryItems(state).length > 1;
}

/** Options for the order of a section and for the library's display mode. */
export function LibraryOptionsBottomSheet() {
  const dispatch = useAppDispatch();
  const sheet = useRef<SheetHandle>(null);
  const { isTablet } = useMediaQueries();
  const section = useAppSelector((state) => state.ui.libraryOptionsSection);
  const canCustomizeOrder = useAppSelector(selectCanCustomizeOrder);
  const isInRows = useAppSelector(selectLibraryDisplayMode) === "rows";
  const customizeOrder = useAppText("customizeOrder");
  const size = isTablet ? 30 : 25;
  const icon = { width: size, height: size, color: atomColors.N80Jet };
  const ModeIcon = isInRows ? LayoutGrid : List;

  const startSorting = () => {
    if (section === "clinic")
      dispatch(setLibraryManagement({ sortingClinicPlaylistsActive: true }));
    else {
      dispatch(setLibraryManagement({ sortingYourLibraryActive: true }));
      amplitudeLogger.logYourPlaylistCustomOrderEnable("customizeIcon");
    }
    sheet.current?.close();
  };
  const switchMode = () => {
    dispatch(setLibraryDisplayMode(isInRows ? "cards" : "rows"));
    sheet.current?.close();
  };

  return (
    <MaybeBottomSheetMaybeModal
      bottomSheetOrModalRef={sheet}
      snapPoints={[]}
      onClose={() => dispatch(setLibraryOptionsSection(undefined))}
    >
      <BottomSheetOrModalTitleRow
        title={useAppText("customize")}
        onCancelPress={() => sheet.current?.close()}
      />
      <View style={styles.items}>
        {section === "personal" ? null : (
          <PlainMenuItem
            text={customizeOrder}
            boldText={false}
            icon={<ArrowDownUp {...icon} />}
            disabled={!canCustomizeOrder}
            onPressed={startSorting}
          />
        )}
        <PlainMenuItem
          text={useAppText(isInRows ? "libraryViewMode_enableGrid" : "libraryViewMode_enableList")}
          boldText={false}
          icon={<ModeIcon {...icon} />}
          onPressed={switchMode}
          testID="library-display-mode-toggle"
        />
      </View>
    </MaybeBottomSheetMaybeModal>
  );
}

const styles = StyleSheet.create({
  items: { paddingBottom: 32 },
});
