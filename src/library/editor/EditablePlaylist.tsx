import { useIsFocused, useNavigation } from "@react-navigation/native";
import { memo, startTransition, useEffect, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useBackPress } from "#/design/overlays/useBackPress";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { atomColors } from "#/design/tokens/atomColors";
import { rememberUser } from "#/organization/rememberUser";
import { showDialog } from "#/platform/dialog";
import { leaveScreen } from "#/routes/leaveScreen";
import { watchPlace } from "#/routes/watchPlace";
import type { AppNavigation } from "#/routes/params";
import { GlobalRoutes } from "#/routes/routes";
import type { Id, PhraseTranslation, Playlist } from "#/services/records";
import { showNotice, textNow } from "#/texts/eventTexts";
import { useOwnText } from "#/texts/ownTexts";
import { LibraryScrollView } from "../frame/LibraryScrollView";
import { forgetGonePlaylist } from "../playlistChanges";
import { getPlaylistImage } from "../playlistImage";
import { whileLoading } from "../sheets/whileLoading";
import { SortableLibraryRows } from "../sorting/SortableLibraryRows";
import { EditablePlaylistRow } from "./EditablePlaylistRow";
import { EditorHeader } from "./EditorHeader";
import { leaveGonePlaylist } from "./leaveGonePlaylist";
import { savePlaylist } from "./savePlaylist";
import { usePlaylistDraft } from "./usePlaylistDraft";

interface EditablePlaylistProps {
  playlist: Playlist;
  isClinicPlaylist: boolean;
  clinicId?: Id;
}

/** Renames a playlist, orders and removes its phrases and gives it another picture, all at once when saved. */
export function EditablePlaylist({ playlist, isClinicPlaylist, clinicId }: EditablePlaylistProps) {
  const navigation = useNavigation<AppNavigation>();
  const isFocused = useIsFocused();
  const editor = usePlaylistDraft(playlist);
  const { draft, hasChanges, shownPhrases } = editor;
  const address = { playlistId: playlist.id, clinicId: isClinicPlaylist ? clinicId : undefined };
  const imageUrl = draft.icon?.url ?? playlist.imageUrl;
  const texts = {
    question: useOwnText("discardChangesTitle"),
    discard: useOwnText("discardChanges"),
  };

  const save = async () => {
    const isStillHere = watchPlace(navigation);
    const isSameUser = rememberUser();
    const outcome = await whileLoading(() => savePlaylist(address, editor.getNow));
    if (!isSameUser()) return;
    if (outcome === "saved") editor.startOver();
    if (outcome === "failed") showNotice("genericError_withTryAgain");
    else if (outcome === "saved" && isStillHere()) leaveScreen(navigation);
    else if (outcome === "gone" && isStillHere())
      leaveGonePlaylist({ playlist, isClinicPlaylist }, navigation);
    else if (outcome === "gone") {
      editor.discard();
      forgetGonePlaylist(address);
    }
  };
  const discard = () => {
    editor.discard();
    leaveScreen(navigation);
  };
  const close = () => {
    if (!hasChanges) {
      leaveScreen(navigation);
      return;
    }
    showDialog({
      title: texts.question,
      buttons: [
        { text: textNow("cancel"), style: "cancel" },
        { text: texts.discard, style: "destructive", onPress: discard },
      ],
      cancelable: true,
    });
  };
  useBackPress(() => {
    close();
    return true;
  }, isFocused && hasChanges);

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
          name={draft.name}
          image={getPlaylistImage({ imageUrl }, isClinicPlaylist)}
          onRename={editor.rename}
          onImagePress={chooseIcon}
          onClose={close}
          // Whoever didn't wait for one save can ask for the next.
          onSave={() => void save()}
        />
        <LibraryScrollView>
          <EditablePhrases
            phrases={shownPhrases}
            onReorder={editor.reorder}
            onRemove={editor.remove}
          />
        </LibraryScrollView>
      </View>
    </AppKeyboardAvoidingView>
  );
}

/** More than fit on any screen. */
const ROWS_AT_ONCE = 20;

/** A long playlist opens with what the screen shows, and the rest follows in steps that hold nothing up. */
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
