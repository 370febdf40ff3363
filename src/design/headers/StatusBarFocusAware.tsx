import { useIsFocused } from "@react-navigation/native";
import { StatusBar, type StatusBarProps } from "react-native";

/** The status bar always looks as the screen in front wants it, whatever stays mounted under it. */
export function StatusBarFocusAware(props: StatusBarProps) {
  return useIsFocused() ? <StatusBar {...props} /> : null;
}
