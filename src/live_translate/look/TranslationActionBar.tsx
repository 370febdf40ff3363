import type { ReactNode } from "react";
import { StyleSheet, View, type StyleProp, type ViewStyle } from "react-native";
import { PressableIcon, type PressableIconProps } from "#/design/buttons/PressableIcon";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";

interface TranslationActionBarProps {
  children: ReactNode;
  /** Draws a line above the bar. */
  dividerColor?: string;
  style?: StyleProp<ViewStyle>;
}

/** The row of icons under a translation. */
export function TranslationActionBar({ children, dividerColor, style }: TranslationActionBarProps) {
  return (
    <View style={[styles.bar, style]}>
      {dividerColor !== undefined && (
        <View style={[styles.divider, { backgroundColor: dividerColor }]} />
      )}
      {children}
    </View>
  );
}

type TranslationActionProps = Pick<
  PressableIconProps,
  | "onPress"
  | "disabled"
  | "iconWidth"
  | "children"
  | "loadingComponent"
  | "pressAreaAlignment"
  | "pressAreaSize"
  | "style"
> & { accessibilityLabel: string };

function Action(props: TranslationActionProps) {
  return <PressableIcon {...props} />;
}
TranslationActionBar.Action = Action;

/** How far a press area extends beyond its icon. */
const REACH = (MIN_PRESSABLE_SIZE - 22) / 2;

const styles = StyleSheet.create({
  bar: {
    flexDirection: "row",
    justifyContent: "flex-end",
    alignItems: "center",
    gap: 4,
    paddingTop: 1,
    // Aligns the icons with the end of the text above.
    marginHorizontal: 16 - REACH,
  },
  divider: { position: "absolute", top: 0, left: REACH, right: REACH, height: 1 },
});
