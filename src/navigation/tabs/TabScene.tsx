import { useIsFocused } from "@react-navigation/native";
import { useRef, type ReactNode } from "react";
import { Platform, View, type ViewStyle } from "react-native";
import { useInert } from "#/design/overlays/inert";

const shown: ViewStyle = { flex: 1 };
// Keeps layout and scroll position, draws nothing.
const skipped = { flex: 1, contentVisibility: "hidden" } as ViewStyle;

/** Phones take the other tabs off the screen by themselves; in a browser their buttons would stay in reach. */
export function TabScene({ children }: { children: ReactNode }) {
  const isFocused = useIsFocused();
  const scene = useRef<View>(null);
  useInert(scene, !isFocused);
  if (Platform.OS !== "web") return children;
  return (
    <View ref={scene} style={isFocused ? shown : skipped}>
      {children}
    </View>
  );
}
