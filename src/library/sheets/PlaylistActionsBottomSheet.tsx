/*
 * Shows the actions offered for one list and carries out the one pressed. What is offered, with
 * labels and keys, comes from usePlaylistActions; this code adds the effect, the icon and the
 * color. Two records keyed by PlaylistActionOption hold the effects and the icons, so the compiler
 * asks for an entry in both when an option is added. A press first closes the sheet in the app
 * state and then runs the effect, which may navigate, open the copy sheet, change sorting or call
 * the backend.
 */
import { useNavigation } from "@react-navigation/native";
import ArrowUpDown from "lucide-react-native/icons/arrow-up-down";
import CircleMinus from "lucide-react-native/icons/circle-minus";
import ClipboardCopy from "lucide-react-native/icons/clipboard-copy";
import Copy from "lucide-react-native/icons/copy";
import Languages from "lucide-react-native/icons/languages";
import ListPlus from "lucide-react-native/icons/list-plus";
import Pen from "lucide-react-native/icons/pen";
import Star from "lucide-react-native/icons/star";
import { useRef } from "react";
import { StyleSheet, View } from "react-native";
import { DetailedMenuItem } from "#/design/cards/DetailedMenuItem";
import { PlainMenuItem } from "#/design/cards/PlainMenuItem";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import type { Icon } from "#/design/icons/Icon";
import { MaybeBottomSheetMaybeModal } from "#/design/sheets/MaybeBottomSheetMaybeModal";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";
import { selectPatientLanguageName } from "#/languages/chosenLanguageNames";
import { target } from "#/platform/target";
import type { AppNavigation } from "#/routes/params";
import { GlobalRoutes, Routes } from "#/routes/routes";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import {
  closePlaylistActionsBottomSheet,
  openCopyPlaylistBottomSheet,
  setLibraryManagement,
} from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { starContentGroup, unstar } from "../starring";
import { useCopyPlaylistContentToClipboard } from "../useCopyPlaylistContentToClipboard";
import { removePlaylistAfterAsking } from "./removePlaylistAfterAsking";
import { type OfferedAction, PlaylistActionOption, usePlaylistActions } from "./usePlaylistActions";
import { whileLoading } from "./whileLoading";

/** The global sheet with the actions for a list: the user's, the clinic's or a ready-made one. */
export function PlaylistActionsBottomSheet() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const sheet = useRef<SheetHandle>(null);
  const { isModalScreen, isLowScreen } = useMediaQueries();
  const offer = usePlaylistActions();
  const { found, contentGroup, contentGroupId, libraryItem, playlistToCopy } = offer;
  const { copyPlaylistContentToClipboard } = useCopyPlaylistContentToClipboard(found?.playlist);

  // One action serves both directions: an existing libraryItem means the list is starred and gets
  // unstarred, otherwise its content group gets starred. A list without a content group has
  // nothing to star, so the function returns at once. The id is compared with undefined, which
  // lets an id of 0 through.
  const updateStar = async () => {
    if (contentGroupId === undefined) return;
    await whileLoading(() =>
      libraryItem
        ? unstar(libraryItem, "contextMenu")
        : starContentGroup(contentGroupId, "contextMenu"),
    );
  };
  // Sorting the clinic's playlists takes precedence over sorting the user's library. The library
  // is switched to sorting, and the event logged, only if it is not being sorted already; a
  // repeated choice therefore neither dispatches nor logs again.
  const customizeOrder = () => {
    if (offer.canSortClinicPlaylists)
      dispatch(setLibraryManagement({ sortingClinicPlaylistsActive: true }));
    else if (!offer.isSortingLibrary) {
      dispatch(setLibraryManagement({ sortingYourLibraryActive: true }));
      amplitudeLogger.logYourPlaylistCustomOrderEnable("contextMenu");
    }
  };

  // Handlers that need found or playlistToCopy check for them, because the sheet can also stand
  // for a content group without a playlist. If the value is missing, a press just closes the
  // sheet.
  const run: Record<PlaylistActionOption, () => void> = {
    [PlaylistActionOption.EDIT_PLAYLIST]: () => {
      if (found)
        navigation.navigate(Routes.EditPlaylist, {
          playlistId: found.playlist.id,
          isClinicPlaylist: found.isClinicPlaylist,
        });
    },
    [PlaylistActionOption.ADD_PHRASES_TO_PLAYLIST]: () => {
      if (found)
        navigation.navigate(GlobalRoutes.ActiveSearchOverlay, {
          context: "playlistEdit",
          playlistId: found.playlist.id,
        });
    },
    // The confirmation and the removal go on after the press has returned, so the promise is
    // deliberately not awaited. The navigation object is passed along for use by that later work.
    [PlaylistActionOption.REMOVE_PLAYLIST]: () => {
      if (found) void removePlaylistAfterAsking(found, navigation);
    },
    [PlaylistActionOption.COPY_PLAYLIST]: () => {
      if (playlistToCopy) dispatch(openCopyPlaylistBottomSheet(playlistToCopy));
    },
    [PlaylistActionOption.COPY_PHRASES_TO_CLIPBOARD]: () => void copyPlaylistContentToClipboard(),
    [PlaylistActionOption.STAR_PLAYLIST]: () => void updateStar(),
    [PlaylistActionOption.ENABLE_SORT_ITEMS]: customizeOrder,
    [PlaylistActionOption.SELECT_TARGET_LANGUAGE]: () =>
      navigation.navigate(Routes.TargetLanguageSelector),
  };
  // Closing comes first so that a screen or sheet opened by the effect does not have this one
  // still open in the state. The effect is taken from this render's record and so still works with
  // the list that was shown, even after the dispatch.
  const press = ({ option }: OfferedAction) => {
    dispatch(closePlaylistActionsBottomSheet());
    run[option]();
  };

  return (
    <MaybeBottomSheetMaybeModal
      bottomSheetOrModalRef={sheet}
      snapPoints={[]}
      contentContainerStyle={getSpace(isModalScreen, isLowScreen)}
      onClose={() => dispatch(closePlaylistActionsBottomSheet())}
    >
      {found || contentGroup ? (
        <BottomSheetOrModalTitleRow
          title={found?.playlist.name ?? contentGroup?.displayName}
          onCancelPress={() => sheet.current?.close()}
        />
      ) : null}
      <View>
        {offer.actions.map((action) => (
          <ActionRow key={action.key} action={action} onPress={() => press(action)} />
        ))}
      </View>
    </MaybeBottomSheetMaybeModal>
  );
}

/**
 * The star here is the outlined one. ActionRow replaces it with FilledStar for a list that is
 * already starred.
 */
const icons: Record<PlaylistActionOption, Icon> = {
  [PlaylistActionOption.EDIT_PLAYLIST]: Pen,
  [PlaylistActionOption.ADD_PHRASES_TO_PLAYLIST]: ListPlus,
  [PlaylistActionOption.REMOVE_PLAYLIST]: CircleMinus,
  [PlaylistActionOption.COPY_PLAYLIST]: Copy,
  [PlaylistActionOption.COPY_PHRASES_TO_CLIPBOARD]: ClipboardCopy,
  [PlaylistActionOption.STAR_PLAYLIST]: Star,
  [PlaylistActionOption.ENABLE_SORT_ITEMS]: ArrowUpDown,
  [PlaylistActionOption.SELECT_TARGET_LANGUAGE]: Languages,
};

/**
 * Passes the stroke color as the fill too, since the icon is only an outline by default.
 */
const FilledStar: Icon = ({ color, ...box }) => <Star {...box} color={color} fill={color} />;

interface ActionRowProps {
  action: OfferedAction;
  onPress: () => void;
}

/**
 * Draws one offered action. The option selects the icon, the color and the kind of row, while the
 * key distinguishes starring from unstarring and also serves as the test id.
 */
function ActionRow({ action, onPress }: ActionRowProps) {
  const { isLargeScreen } = useMediaQueries();
  const languageName = useAppSelector(selectPatientLanguageName);
  const text = useAppText(action.label);
  // Starring and unstarring share one option, so only the key can tell them apart. Renaming that
  // key in usePlaylistActions without changing it here would lose the filled yellow star.
  const isStarred = action.key === "unstarPlaylistButton";
  const Glyph = isStarred ? FilledStar : icons[action.option];
  const size = isLargeScreen ? 30 : 25;
  // Removal is red and a starred list's star yellow; other icons take the theme's secondary color.
  const color =
    action.option === PlaylistActionOption.REMOVE_PLAYLIST
      ? atomColors.R80LmrRedDark
      : isStarred
        ? atomColors.Y60LMRYellowLight
        : theme.secondary;
  const icon = <Glyph width={size} height={size} color={color} />;
  // The language row alone shows a current value, the patient's language, and a chevron, because
  // it leads to a selector.
  return action.option === PlaylistActionOption.SELECT_TARGET_LANGUAGE ? (
    <DetailedMenuItem
      text={text}
      boldText={false}
      detail={languageName}
      icon={icon}
      chevronColorTheme="blue"
      onPressed={onPress}
      testID={action.key}
    />
  ) : (
    <PlainMenuItem
      text={text}
      boldText={false}
      icon={icon}
      onPressed={onPress}
      testID={action.key}
    />
  );
}

/**
 * A modal gets a minimum height of 400 unless the screen is low, and then no extra style. A bottom
 * sheet gets 64 of bottom padding, except on iOS, where it gets none.
 */
function getSpace(isModal: boolean, isLow: boolean) {
  // In landscape the card would be higher than a phone's screen.
  if (isModal) return isLow ? undefined : styles.card;
  return target === "ios" ? undefined : styles.sheet;
}

const styles = StyleSheet.create({ card: { minHeight: 400 }, sheet: { paddingBottom: 64 } });
