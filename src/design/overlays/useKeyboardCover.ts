import { useEffect, useState } from "react";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { keyboard } from "#/platform/keyboard";
import { target } from "#/platform/target";

/** How much of the window's lower end lies behind the keyboard. */
export function useKeyboardCover(): number {
  const { bottom } = useSafeAreaInsets();
  const [height, setHeight] = useState(0);
  useEffect(() => keyboard.subscribe({ onDidShow: setHeight, onDidHide: () => setHeight(0) }), []);
  // Android counts from the system's own bar on.
  return height > 0 && target === "android" ? height + bottom : height;
}
