import { useEffect, type ReactNode } from "react";
import { Appearance, StyleSheet } from "react-native";
import { GestureRoot } from "#/platform/gestureRoot";
import { FolderValidation } from "./FolderValidation";

/** Keeps the app light in the system's dark mode, and adds the root view that gestures need. */
export function NativeAppLoader({ children }: { children: ReactNode }) {
  useEffect(() => {
    Appearance.setColorScheme?.("light");
  }, []);
  return (
    <GestureRoot style={styles.root}>
      <FolderValidation>{children}</FolderValidation>
    </GestureRoot>
  );
}

const styles = StyleSheet.create({ root: { flex: 1 } });
