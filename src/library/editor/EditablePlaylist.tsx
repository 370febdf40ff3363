import { useNavigation } from "@react-navigation/native";
import { memo, startTransition, useEffect, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { atomColors } from "#/design/tokens/atomColors";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { GlobalRoutes } from "#/routes/routes";
import { watchPlace } from "#/routes/watchPlace";
import type { Id, PhraseTranslation, Playlist } from "#/services/records";
import { showNotice } from "#/texts/eventTexts";
import { showOwnNotice } from "#/texts/ownTexts";
import { LibraryScrollView } from "../frame/LibraryScrollView";
import { getPlaylistImage } from "../playlistImage";
import { leaveRemovedPlaylist } from "../sheets/removePlaylistAfterAsking";
import { waitOn, whileLoading } from "../sheets/whileLoading";
import { dropsSettled } from "../sorting/dropsSettled";
import { SortableLibraryRows } from "../sorting/SortableLibraryRows";
import { EditablePlaylistRow } from "./EditablePlaylistRow";
import { EditorHeader } from "./EditorHeader";
import { savePlaylist } from "./savePlaylist";
import { useEditedPlaylist } from "./useEditedPlaylist";

interface EditablePlaylistProps {
  playlist: Playlist;
  isClinicPlaylist: boolean;
  clinicId?: Id;
}

/** Renames a playlist, orders and removes its phrases and gives it another icon: all at once when saved, else nothing. */
export function EditablePlaylist({ playlist, isClinicPlaylist, clinicId }: EditablePlaylistProps) {
  const navigation = useNavigation<AppNavigation>();
  const editor = useEditedPlaylist(playlist);
  const { name, icon } = editor.edited;
  const address = { playlistId: playlist.id, clinicId: isClinicPlaylist ? clinicId : undefined };
  const imageUrl = icon?.url ?? playlist.imageUrl;
  const { run, busy } = useOneAtATime();

  const save = async () => {
    const isStillHere = watchPlace(navigation);
    await dropsSettled();
    const edited = editor.getNewest();
    const outcome = await whileLoading(() => savePlaylist(address, edited));
    if (outcome === "failed") showNotice("genericError_withTryAgain");
    else if (outcome === "gone") {
      leaveRemovedPlaylist({ playlist, isClinicPlaylist }, navigation, isStillHere());
      showOwnNotice("playlistGone");
    }
    // Stays open if the user has gone on editing during a slow save.
    else if (isStillHere() && edited === editor.getNewest()) leaveScreen(navigation);
  };

  const chooseIcon = () =>
    navigation.navigate(GlobalRoutes.IconPicker, {
      playlistId: playlist.id,
      mode: "deferred",
      currentIconUrl: imageUrl,
      clinicId: address.clinicId,
    });

  return (
    <AppKeyboardAvoidingView keyboardVerticalOffset={0}>
      <View style={styles.screen}>
        <EditorHeader
          name={name}
          image={getPlaylistImage({ imageUrl }, isClinicPlaylist)}
          onRename={editor.rename}
          onImagePress={chooseIcon}
          onClose={() => leaveScreen(navigation)}
          onSave={() => (busy ? waitOn() : void run(save))}
        />
        <LibraryScrollView>
          <EditablePhrases
            phrases={editor.shownPhrases}
            onReorder={editor.reorder}
            onRemove={editor.remove}
          />
        </LibraryScrollView>
      </View>
    </AppKeyboardAvoidingView>
  );
}

/** More rows than fit on any screen. */
const ROWS_AT_ONCE = 20;

/** Draws a long playlist in steps, so that the editor opens at once. */
function useDrawnRows(count: number): number {
  const [drawn, setDrawn] = useState(ROWS_AT_ONCE);
  useEffect(() => {
    if (drawn < count) startTransition(() => setDrawn(drawn + ROWS_AT_ONCE));
  }, [drawn, count]);
  return drawn;
}

interface EditablePhrasesProps {
  phrases: PhraseTranslation[];
  onReorder: (phrases: PhraseTranslation[]) => void;
  onRemove: (labelId: number) => void;
}

const EditablePhrases = memo(function EditablePhrases(props: EditablePhrasesProps) {
  const { phrases, onReorder, onRemove } = props;
  return (
    <SortableLibraryRows
      items={phrases}
      drawnCount={useDrawnRows(phrases.length)}
      onReorder={onReorder}
      getTitle={({ variants }) => variants[0]?.text ?? ""}
      renderRow={(phrase, dragHandle, isDragging) => (
        <EditablePlaylistRow
          phrase={phrase}
          dragHandle={dragHandle}
          isDragging={isDragging}
          onRemove={onRemove}
        />
      )}
    />
  );
});

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: atomColors.N10White } });
