import { useNavigation } from "@react-navigation/native";
import { useRef } from "react";
import { StyleSheet, View } from "react-native";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { BottomSheet, type SnapPoints } from "#/design/sheets/BottomSheet";
import { BottomSheetFlatList } from "#/design/sheets/BottomSheetFlatList";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { selectCanEditCurrentClinicPlaylists } from "#/organization/accountSection";
import { isWebBuild } from "#/platform/target";
import type { AppNavigation } from "#/routes/params";
import type { Playlist } from "#/services/records";
import { getCurrentRouteLogInfo } from "#/services/telemetry/currentRoute";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { closeAddToPlaylistBottomSheet, selectAddToPlaylistBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { selectClinicPlaylists, selectDevicePlaylists } from "../playlistsSection";
import { useFetchedClinicPlaylists } from "../useFetchedClinicPlaylists";
import { addPhraseToPlaylist } from "./addPhraseToPlaylist";
import { CreateNewPlaylistListItem, PlaylistListItem } from "./PlaylistListItem";
import { usePlaylistListItemHeight } from "./playlistListItemHeight";
import { useClinicByline } from "./useClinicByline";
import { usePhraseSourceTranslation } from "./usePhraseSourceTranslation";
import { startPlaylist } from "./startPlaylist";

const noPlaylists: Playlist[] = [];
const heights: SnapPoints = isWebBuild ? ["70%"] : ["70%", "95%"];

type Row = { playlist?: Playlist; isClinicPlaylist: boolean; isFirstOfClinic: boolean };

/** The global sheet that puts a phrase into one of the playlists that the user may change. */
export function AddToPlaylistBottomSheet() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const sheet = useRef<SheetHandle>(null);
  const { phraseId, logParams } = useAppSelector(selectAddToPlaylistBottomSheet);
  const phrase = usePhraseSourceTranslation(phraseId);
  const personal = useAppSelector(selectDevicePlaylists);
  const clinicPlaylists = useAppSelector((state) =>
    selectCanEditCurrentClinicPlaylists(state) ? selectClinicPlaylists(state) : noPlaylists,
  );
  const yourPlaylists = useAppText("playlists_yourPlaylists");
  const clinicByline = useClinicByline();
  useFetchedClinicPlaylists();
  const rowHeight = usePlaylistListItemHeight();

  const rows: Row[] = [
    { isClinicPlaylist: false, isFirstOfClinic: false },
    ...personal.map((playlist) => ({
      playlist,
      isClinicPlaylist: false,
      isFirstOfClinic: false,
    })),
    ...clinicPlaylists.map((playlist, index) => ({
      playlist,
      isClinicPlaylist: true,
      isFirstOfClinic: index === 0,
    })),
  ];

  const close = () => sheet.current?.close();
  const createPlaylist = () => {
    dispatch(closeAddToPlaylistBottomSheet());
    startPlaylist({ phraseId });
  };
  const add = async (playlistId: number) => {
    if (phraseId === undefined) return;
    const place = getCurrentRouteLogInfo(navigation.getState());
    if (await addPhraseToPlaylist(playlistId, phraseId, { logParams, place })) close();
  };

  return (
    <BottomSheet
      bottomSheetRef={sheet}
      snapPoints={heights}
      contentIsScrollable
      onClose={() => dispatch(closeAddToPlaylistBottomSheet())}
    >
      <BottomSheetOrModalTitleRow
        title={useAppText("playlists_addPhraseToPlaylist")}
        onCancelPress={close}
      />
      {phrase ? (
        <AppTextSecondary numberOfLines={3} style={styles.phrase}>
          {phrase}
        </AppTextSecondary>
      ) : null}
      <BottomSheetFlatList
        data={rows}
        keyExtractor={({ playlist }) => String(playlist?.id ?? "create")}
        getItemLayout={(_rows, index) => ({ length: rowHeight, offset: rowHeight * index, index })}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item: { playlist, isClinicPlaylist, isFirstOfClinic } }) =>
          playlist ? (
            <View>
              <PlaylistListItem
                name={playlist.name}
                image={playlist.imageUrl}
                subTitle={isClinicPlaylist ? clinicByline : yourPlaylists}
                onClick={() => void add(playlist.id)}
              />
              {isFirstOfClinic ? <View style={styles.divider} /> : null}
            </View>
          ) : (
            <CreateNewPlaylistListItem onPress={createPlaylist} />
          )
        }
      />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  phrase: {
    textAlign: "center",
    fontStyle: "italic",
    paddingHorizontal: designSystemSizes.layout.insetGutter,
    marginBottom: 12,
  },
  /** Takes no room, so that all rows stay equally high. */
  divider: {
    position: "absolute",
    top: 0,
    left: designSystemSizes.layout.insetGutter,
    right: designSystemSizes.layout.insetGutter,
    height: 1,
    backgroundColor: atomColors.N40LightGray,
  },
});
