import { useIsFocused } from "@react-navigation/native";
import { StatusBar, type StatusBarProps } from "react-native";

/** Sets the look of the status bar while its screen has the focus. */
export function StatusBarFocusAware(props: StatusBarProps) {
  return useIsFocused() ? <StatusBar {...props} /> : null;
}
