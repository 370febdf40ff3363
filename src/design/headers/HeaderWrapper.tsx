/*
 * Frames a header's content with side gutters and room for the status bar, and sets that bar's
 * letters to light or dark. `StatusBarFocusAware` applies them only while the screen has the
 * focus, so headers further down the stack don't interfere.
 */
import type { ReactNode } from "react";
import { StyleSheet, View, type StyleProp, type ViewStyle } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { designSystemSizes, headerVariables } from "#/design/tokens/sizes";
import { StatusBarFocusAware } from "./StatusBarFocusAware";

interface HeaderWrapperProps {
  children?: ReactNode;
  specialLittleStylingRules?: StyleProp<ViewStyle>;
  darkHeader?: boolean;
}

/** The frame of every screen's header. */
export function HeaderWrapper({
  children,
  specialLittleStylingRules,
  darkHeader,
}: HeaderWrapperProps) {
  const { top } = useSafeAreaInsets();
  // Later styles win: the caller's rules come last and can replace even the top padding, which
  // includes the safe area.
  return (
    <View
      style={[
        styles.frame,
        { paddingTop: headerVariables.paddingTop + top },
        specialLittleStylingRules,
      ]}
    >
      <StatusBarFocusAware barStyle={darkHeader ? "light-content" : "dark-content"} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  // The overlap hides the hairline that some screens show between header and content.
  frame: { paddingHorizontal: designSystemSizes.layout.gutter, marginBottom: -1 },
});
