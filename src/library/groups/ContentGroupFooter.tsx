/*
 * Renders the footer of a phrase group in one of two forms, depending on whether phrases are being
 * added to a playlist. Normally it offers the copy action supplied by the caller. In the adding
 * mode it shows a button that leaves the screen, and that button follows the keyboard's visibility
 * through an external store subscription.
 */
import { useNavigation } from "@react-navigation/native";
import Copy from "lucide-react-native/icons/copy";
import { useSyncExternalStore } from "react";
import { StyleSheet, View } from "react-native";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { type ColorTheme, colorThemes } from "#/design/themes/colorThemes";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { keyboard } from "#/platform/keyboard";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { useAppText } from "#/texts/appText";
import { PlaylistFooterActions } from "../listFooter/PlaylistFooterActions";
import type { ListActions } from "../listHeader/useListActions";

interface ContentGroupFooterProps {
  /**
   * Selects the colour theme of the done button; the copy action doesn't use it.
   */
  kind: "area" | "playlist";
  /** Its phrases are being added to a playlist. */
  isAdding: boolean;
  actions: ListActions;
}

/** Under a group's phrases: copies them into a playlist, or ends the adding. */
export function ContentGroupFooter({ kind, isAdding, actions }: ContentGroupFooterProps) {
  return isAdding ? (
    <DoneAddingButton colorTheme={colorThemes[kind]} />
  ) : (
    <PlaylistFooterActions
      actions={[
        {
          key: "copy",
          label: actions.copyPlaylistLabel,
          icon: Copy,
          onPress: actions.openCopyBottomSheet,
        },
      ]}
    />
  );
}

/**
 * Stands outside the component so that its identity stays the same, since React subscribes again
 * whenever it gets a different function. Its return value is what React calls to unsubscribe.
 */
function subscribe(onChange: () => void): () => void {
  return keyboard.subscribe({
    onWillShow: onChange,
    onDidShow: onChange,
    onWillHide: onChange,
    onDidHide: onChange,
  });
}

/** Out of the keyboard's way. */
function DoneAddingButton({ colorTheme }: { colorTheme: ColorTheme }) {
  const navigation = useNavigation<AppNavigation>();
  const label = useAppText("done");
  // The events carry no value here. Each one makes React read isVisible again, and the button
  // renders anew only if the answer has changed.
  const isKeyboardShown = useSyncExternalStore(subscribe, keyboard.isVisible);
  // Must stay below the hooks, which have to run on each render.
  if (isKeyboardShown) return null;
  return (
    <View style={styles.done}>
      <CallToActionButton
        text={label}
        colorTheme={colorTheme.button}
        onPress={() => leaveScreen(navigation)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  done: {
    ...pageColumn,
    alignItems: "center",
    paddingHorizontal: designSystemSizes.layout.gutter,
    paddingVertical: 24,
  },
});
