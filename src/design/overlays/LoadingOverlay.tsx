import { useRef } from "react";
import { ActivityIndicator, StyleSheet, View } from "react-native";
import { theme } from "#/design/tokens/theme";
import { useAppText } from "#/texts/appText";
import { useInertSiblings } from "./inert";

interface LoadingOverlayProps {
  transparent?: boolean;
  /** Takes its own place in the layout instead of covering its parent. */
  relative?: boolean;
}

export function LoadingOverlay({ transparent = false, relative = false }: LoadingOverlayProps) {
  const layer = useRef<View>(null);
  const label = useAppText("loadingOverlay");
  useInertSiblings(layer, !relative);
  return (
    <View
      ref={layer}
      role="progressbar"
      aria-label={label}
      aria-busy
      accessibilityViewIsModal={!relative}
      style={[styles.overlay, !relative && StyleSheet.absoluteFill, !transparent && styles.dim]}
    >
      <ActivityIndicator size="large" color={theme.primary} />
    </View>
  );
}

const styles = StyleSheet.create({
  overlay: { zIndex: 999, justifyContent: "center", alignItems: "center" },
  dim: { backgroundColor: theme.transparentColors.gray3Transparent },
});
