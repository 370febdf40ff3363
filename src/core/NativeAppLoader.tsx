import { useEffect, type ReactNode } from "react";
import { Appearance, StyleSheet } from "react-native";
import { GestureRoot } from "#/platform/gestureRoot";
import { FolderValidation } from "./FolderValidation";

/** The app is drawn light, whatever the device's setting, and every gesture in it needs this root. */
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
