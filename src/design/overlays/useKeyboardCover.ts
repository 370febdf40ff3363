import { useEffect, useState } from "react";
import { Platform } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { keyboard } from "#/platform/keyboard";
import { target } from "#/platform/target";

/** How much of the app's lower end lies behind the keyboard. In browsers the page ends above it. */
export function useKeyboardCover(): number {
  const { bottom } = useSafeAreaInsets();
  const [height, setHeight] = useState(0);
  useEffect(() => keyboard.subscribe({ onDidShow: setHeight, onDidHide: () => setHeight(0) }), []);
  if (Platform.OS === "web") return 0;
  // Android counts from the system's own bar on.
  return height > 0 && target === "android" ? height + bottom : height;
}
