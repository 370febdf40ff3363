/*
 * Draws the top bar of the fullscreen viewer: a close button and, if there is a picture, a button
 * that switches between picture and translation. Closing is left to the caller through `onClose`.
 * Switching only dispatches the other tab to the store, so the bar itself changes when the caller
 * passes a new `shownTab`.
 */
import FileText from "lucide-react-native/icons/file-text";
import Image from "lucide-react-native/icons/image";
import X from "lucide-react-native/icons/x";
import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useAppDispatch } from "#/state/storeAccess";
import { setFullscreenViewerTab } from "#/state/uiSection";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, getHeaderIconSize, headerVariables } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";

interface FullscreenBarProps {
  onClose: () => void;
  /** None when there is no picture to switch to. */
  shownTab?: "translation" | "image";
}

export function FullscreenBar({ onClose, shownTab }: FullscreenBarProps) {
  // Goes into the margin and not into a padding, because the bar has a fixed height and a padding
  // would take its space from the icons.
  const insets = useSafeAreaInsets();
  const { isTablet } = useMediaQueries();
  const dispatch = useAppDispatch();
  const closeLabel = useAppText("fullscreenTranslation_closeFullscreenView");
  // Both labels are read on every render, though at most one is used, since hooks can't be called
  // conditionally.
  const showImage = useAppText("fullscreenTranslation_showImage");
  const showTranslation = useAppText("fullscreenTranslation_showTranslation");
  const size = getHeaderIconSize(isTablet, 28);
  // Icon and label stand for the tab that a press leads to, not for the one shown: with
  // "translation" shown, the button has the picture icon. Without a `shownTab` the value goes
  // unused.
  const TabIcon = shownTab === "translation" ? Image : FileText;

  return (
    <View style={[styles.bar, { marginTop: insets.top + headerVariables.paddingTop }]}>
      <PressableIcon
        iconWidth={size}
        pressAreaAlignment={PressAreaAlignment.Left}
        accessibilityLabel={closeLabel}
        onPress={onClose}
      >
        <X width={size} height={size} color={atomColors.T100DeepJungle} />
      </PressableIcon>
      {shownTab ? (
        <PressableIcon
          iconWidth={size}
          accessibilityLabel={shownTab === "translation" ? showImage : showTranslation}
          onPress={() =>
            void dispatch(
              setFullscreenViewerTab(shownTab === "translation" ? "image" : "translation"),
            )
          }
        >
          <TabIcon width={size} height={size} color={atomColors.T90Skobeloff} />
        </PressableIcon>
      ) : null}
    </View>
  );
}

/**
 * The gutter applies to both sides, and the close icon is aligned to the left of its press area.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: "row",
    alignItems: "center",
    gap: 4,
    height: headerVariables.defaultHeight,
    marginBottom: 12,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
});
