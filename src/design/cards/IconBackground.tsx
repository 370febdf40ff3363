/*
 * Centres its children on a coloured disc of the given size; the fixed radius of 100 makes a full
 * circle up to a size of 200.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";

interface IconBackgroundProps {
  children: ReactNode;
  backgroundColor: string;
  size: number;
}

export function IconBackground({ children, backgroundColor, size }: IconBackgroundProps) {
  return (
    <View style={[styles.circle, { backgroundColor, width: size, height: size }]}>{children}</View>
  );
}

const styles = StyleSheet.create({
  circle: { borderRadius: 100, alignItems: "center", justifyContent: "center" },
});
