import { useNavigation } from "@react-navigation/native";
import { useEffect, useRef, useState } from "react";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { MaybeBottomSheetMaybeModal } from "#/design/sheets/MaybeBottomSheetMaybeModal";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { selectCanEditCurrentClinicPlaylists } from "#/organization/accountSection";
import { appState } from "#/platform/appState";
import { keyboard } from "#/platform/keyboard";
import { target } from "#/platform/target";
import type { AppNavigation } from "#/routes/params";
import { amplitudeLogger, PlaylistEvents } from "#/services/telemetry/amplitudeLogger";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import {
  closeAddNewPlaylistBottomSheet,
  openAddToPlaylistBottomSheet,
  selectAddNewPlaylistBottomSheet,
} from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { makePlaylist } from "./makePlaylist";
import { openPlaylist } from "./openPlaylist";
import { PlaylistDestination, PlaylistDestinationPicker } from "./PlaylistDestinationPicker";
import { PlaylistNameForm } from "./PlaylistNameForm";
import { useDestinationStepStyle } from "./useDestinationStepStyle";

/** The global sheet that creates an empty playlist. */
export function AddNewPlaylistBottomSheet() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const sheet = useRef<SheetHandle>(null);
  const { phraseId, chooseDestination, isClinicPlaylist } = useAppSelector(
    selectAddNewPlaylistBottomSheet,
  );
  const canEditClinicPlaylists = useAppSelector(selectCanEditCurrentClinicPlaylists);
  const [destination, setDestination] = useState<PlaylistDestination>();
  const asksDestination = !!chooseDestination && canEditClinicPlaylists && !destination;
  const destinationStep = useDestinationStepStyle();
  const texts = {
    create: useAppText("createPlaylist"),
    name: useAppText("playlists_nameYourPlaylist"),
  };
  useCloseWithKeyboard(!asksDestination, () => sheet.current?.close());

  const isForClinic = destination ? destination === PlaylistDestination.clinic : isClinicPlaylist;
  const create = async (name: string) => {
    const made = await makePlaylist({ name, labels: [] }, isForClinic);
    if (!made) return;
    amplitudeLogger.logPlaylistEvent(PlaylistEvents.PLAYLIST_ADDED, made.id);
    // The user has closed the sheet.
    if (!sheet.current) return;
    dispatch(closeAddNewPlaylistBottomSheet());
    // Returns to the phrase that was to be added to the new playlist.
    if (phraseId !== undefined && !isForClinic)
      dispatch(openAddToPlaylistBottomSheet({ phraseId }));
    else openPlaylist(navigation, made.id);
  };

  return (
    <MaybeBottomSheetMaybeModal
      bottomSheetOrModalRef={sheet}
      snapPoints={[]}
      contentContainerStyle={asksDestination && destinationStep}
      onClose={() => dispatch(closeAddNewPlaylistBottomSheet())}
    >
      <BottomSheetOrModalTitleRow
        title={asksDestination ? texts.create : texts.name}
        onCancelPress={() => sheet.current?.close()}
      />
      {asksDestination ? (
        <PlaylistDestinationPicker
          onSelect={(chosen) => {
            keyboard.invite();
            setDestination(chosen);
          }}
        />
      ) : (
        <PlaylistNameForm
          submitText={texts.create}
          submitTestID="create-playlist-submit"
          onSubmit={create}
        />
      )}
    </MaybeBottomSheetMaybeModal>
  );
}

/** Closes the sheet together with the keyboard: Android's back key would only hide the keyboard at first. */
function useCloseWithKeyboard(isNaming: boolean, close: () => void): void {
  const latestClose = useRef(close);
  useEffect(() => {
    latestClose.current = close;
  });
  useEffect(() => {
    if (target !== "android" || !isNaming) return undefined;
    return keyboard.subscribe({
      onDidHide: () => {
        const isMaking = getStore().getState().ui.showLoadingOverlay;
        if (appState.current() === "active" && !isMaking) latestClose.current();
      },
    });
  }, [isNaming]);
}
