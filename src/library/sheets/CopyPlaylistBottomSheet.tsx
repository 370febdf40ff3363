/*
 * Turns a list of phrases held in the app state into a new playlist, in one step or two. The outer
 * component renders the sheet only while the state holds a source, and the inner one keeps the
 * chosen owner for as long as it stays mounted. Users who may edit the clinic's playlists choose
 * an owner first; others go straight to the name form. Submitting a name creates the playlist
 * through makePlaylist, logs the copy and shows a notice, and only then closes the sheet and opens
 * the result.
 */
import { useNavigation } from "@react-navigation/native";
import { useRef, useState } from "react";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { MaybeBottomSheetMaybeModal } from "#/design/sheets/MaybeBottomSheetMaybeModal";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { selectCanEditCurrentClinicPlaylists } from "#/organization/accountSection";
import type { AppNavigation } from "#/routes/params";
import { amplitudeLogger, PlaylistEvents } from "#/services/telemetry/amplitudeLogger";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import type { PlaylistToCopy } from "#/state/sheets";
import { closeCopyPlaylistBottomSheet, selectCopyPlaylistBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { showNotice } from "#/texts/eventTexts";
import { playlistNameMaxLength } from "../playlistsSection";
import { makePlaylist } from "./makePlaylist";
import { openPlaylist } from "./openPlaylist";
import { PlaylistDestination, PlaylistDestinationPicker } from "./PlaylistDestinationPicker";
import { PlaylistNameForm } from "./PlaylistNameForm";
import { useDestinationStepStyle } from "./useDestinationStepStyle";

/** The global sheet that makes a new playlist out of a list of phrases. */
export function CopyPlaylistBottomSheet() {
  const { playlistToCopy } = useAppSelector(selectCopyPlaylistBottomSheet);
  return playlistToCopy ? <CopySheet source={playlistToCopy} /> : null;
}

function CopySheet({ source }: { source: PlaylistToCopy }) {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const sheet = useRef<SheetHandle>(null);
  const canEditClinicPlaylists = useAppSelector(selectCanEditCurrentClinicPlaylists);
  const [destination, setDestination] = useState<PlaylistDestination>();
  // Without the right to edit clinic playlists the question is skipped, destination stays
  // undefined, and the copy becomes a personal playlist. With it, the picker shows until
  // setDestination has run once.
  const asksDestination = canEditClinicPlaylists && !destination;
  const destinationStep = useDestinationStepStyle();
  const copyPlaylist = useAppText("playlists_copyPlaylist");

  const isForClinic = destination === PlaylistDestination.clinic;
  const copy = async (name: string) => {
    const { labelsIds, originalContentGroupId } = source;
    const made = await makePlaylist(
      { name, labels: labelsIds, originalContentGroupId },
      isForClinic,
    );
    // No playlist came back, so there is nothing to log or open. The sheet stays with the typed
    // name, ready for another try.
    if (!made) return;
    // The presence of originalContentGroupId decides which event is logged: with it the source was
    // a content group, without it another playlist. The id in the log is that of the new playlist,
    // not of the source.
    amplitudeLogger.logPlaylistEvent(
      originalContentGroupId ? PlaylistEvents.CONTENT_GROUP_COPIED : PlaylistEvents.PLAYLIST_COPIED,
      made.id,
      { contentGroupId: originalContentGroupId },
    );
    showNotice("playlists_copyPlaylistSucceeded");
    // The user has closed the sheet.
    if (!sheet.current) return;
    dispatch(closeCopyPlaylistBottomSheet());
    openPlaylist(navigation, made.id);
  };

  return (
    <MaybeBottomSheetMaybeModal
      bottomSheetOrModalRef={sheet}
      snapPoints={[]}
      contentContainerStyle={asksDestination && destinationStep}
      onClose={() => dispatch(closeCopyPlaylistBottomSheet())}
    >
      <BottomSheetOrModalTitleRow
        title={copyPlaylist}
        onCancelPress={() => sheet.current?.close()}
      />
      {asksDestination ? (
        <PlaylistDestinationPicker onSelect={setDestination} />
      ) : (
        <PlaylistNameForm
          // Published lists may have longer names than the backend takes.
          proposedName={source.name.slice(0, playlistNameMaxLength)}
          submitText={copyPlaylist}
          onSubmit={copy}
        />
      )}
    </MaybeBottomSheetMaybeModal>
  );
}
