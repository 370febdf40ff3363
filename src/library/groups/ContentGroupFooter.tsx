import { useNavigation } from "@react-navigation/native";
import Copy from "lucide-react-native/icons/copy";
import { useSyncExternalStore } from "react";
import { StyleSheet, View } from "react-native";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import type { ColorTheme } from "#/design/themes/colorThemes";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { keyboard } from "#/platform/keyboard";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { useAppText } from "#/texts/appText";
import { PlaylistFooterActions } from "../listFooter/PlaylistFooterActions";
import type { ListActions } from "../listHeader/useListActions";

/** Copies the group's phrases into a playlist. */
export function ContentGroupFooterActions({ actions }: { actions: ListActions }) {
  return (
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

function subscribe(onChange: () => void): () => void {
  return keyboard.subscribe({
    onWillShow: onChange,
    onDidShow: onChange,
    onWillHide: onChange,
    onDidHide: onChange,
  });
}

/** Ends the adding of phrases in this group. Out of the keyboard's way. */
export function DoneAddingButton({ colorTheme }: { colorTheme: ColorTheme }) {
  const navigation = useNavigation<AppNavigation>();
  const label = useAppText("done");
  const isKeyboardShown = useSyncExternalStore(subscribe, keyboard.isVisible);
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
