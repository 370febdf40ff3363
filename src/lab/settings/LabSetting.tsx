/*
 * Lays out a control with an info icon at its right; pressing the icon opens a dialog with the
 * explanation.
 */
import Info from "lucide-react-native/icons/info";
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { showDialog } from "#/platform/dialog";

interface LabSettingProps {
  /**
   * Heads the dialog and labels the icon for screen readers. It isn't drawn in the row, so the
   * control has to show its own name.
   */
  title: string;
  description: string;
  children: ReactNode;
}

/** A setting, and what it does behind an icon beside it. */
export function LabSetting({ title, description, children }: LabSettingProps) {
  return (
    <View style={styles.row}>
      <View style={styles.control}>{children}</View>
      <PressableIcon
        iconWidth={20}
        accessibilityLabel={title}
        pressAreaAlignment={PressAreaAlignment.Right}
        onPress={() => showDialog({ title, message: description, cancelable: true })}
      >
        <Info width={20} height={20} color={atomColors.N70DavysGray} />
      </PressableIcon>
    </View>
  );
}

/**
 * The control takes the width that the icon leaves, which keeps the icon at the right edge.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    paddingRight: designSystemSizes.layout.gutter,
  },
  control: { flex: 1 },
});
