import type { ReactNode } from "react";
import { StyleSheet, View, type StyleProp, type ViewStyle } from "react-native";
import { PressableIcon, type PressableIconProps } from "#/design/buttons/PressableIcon";
import { designSystemSizes } from "#/design/tokens/sizes";

interface TranslationActionBarProps {
  children: ReactNode;
  /** Draws a line above the bar. */
  dividerColor?: string;
  style?: StyleProp<ViewStyle>;
}

/** The row of icons under a translation. */
export function TranslationActionBar({ children, dividerColor, style }: TranslationActionBarProps) {
  return (
    <View
      style={[
        styles.bar,
        dividerColor !== undefined && { borderTopWidth: 1, borderTopColor: dividerColor },
        style,
      ]}
    >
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

const styles = StyleSheet.create({
  bar: {
    flexDirection: "row",
    justifyContent: "flex-end",
    alignItems: "center",
    gap: 4,
    marginHorizontal: designSystemSizes.layout.gutter,
  },
});
