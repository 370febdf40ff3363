import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";

interface HandsFreeSessionControlsProps {
  autoplayControl: ReactNode;
  /** Stays in the middle of the screen. */
  sessionControl: ReactNode;
}

export function HandsFreeSessionControls(props: HandsFreeSessionControlsProps) {
  return (
    <View style={styles.row}>
      <View style={styles.side}>{props.autoplayControl}</View>
      {props.sessionControl}
      <View style={styles.side} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { width: "100%", flexDirection: "row", alignItems: "center" },
  side: { flex: 1, alignItems: "center" },
});
