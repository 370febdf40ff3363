import { useIsFocused } from "@react-navigation/native";
import { useRef, type ReactElement, type ReactNode } from "react";
import { Platform, View, type ViewStyle } from "react-native";
import { isWebBuild } from "#/platform/target";
import { useInert } from "#/design/overlays/inert";
import { useFocusAgain } from "#/design/overlays/useFocusAgain";

const shown: ViewStyle = { flex: 1 };
// Keeps layout and scroll position, draws nothing.
const skipped = { flex: 1, contentVisibility: "hidden" } as ViewStyle;

/**
 * A screen that others may cover. Phones detach covered screens by themselves. In a browser their buttons would stay in
 * reach, and lists that are removed from the page would lose their scroll position.
 */
function Scene({ children }: { children: ReactNode }) {
  const isFocused = useIsFocused();
  const scene = useRef<View>(null);
  useInert(scene, !isFocused);
  useFocusAgain(scene, isFocused);
  if (Platform.OS !== "web") return children;
  return (
    <View ref={scene} style={isFocused ? shown : skipped}>
      {children}
    </View>
  );
}

const covered = { visibility: "hidden" } as object;

/** A screen's header. It is hidden while the screen is covered, but keeps its height. */
export function SceneHeader({ children }: { children: ReactNode }) {
  const isFocused = useIsFocused();
  return isWebBuild ? <View style={isFocused ? undefined : covered}>{children}</View> : children;
}

/** For the `screenLayout` of a navigator. */
export const drawScene = ({ children }: { children: ReactElement }) => <Scene>{children}</Scene>;
