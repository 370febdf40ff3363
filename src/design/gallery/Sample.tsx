/*
 * Gives the gallery's pages a common layout: `Sample` puts a header over its children, `Row` sets
 * small things side by side, and `Caption` writes a pale note at 0.8 of the usual size. All three
 * only arrange what they are given.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { AppTextHeader, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";

/** A titled group of the gallery. `wide` samples bring their own side margins. */
export function Sample({
  title,
  wide,
  children,
}: {
  title: string;
  wide?: boolean;
  children: ReactNode;
}) {
  // The gap between children is part of `inset`, so a `wide` sample loses it along with the
  // margins and has to space its own content.
  return (
    <View style={styles.group}>
      <AppTextHeader>{title}</AppTextHeader>
      <View style={wide ? null : styles.inset}>{children}</View>
    </View>
  );
}

/** Things beside each other that wrap. */
export function Row({ children }: { children: ReactNode }) {
  return <View style={styles.row}>{children}</View>;
}

export function Caption({ children }: { children: ReactNode }) {
  return (
    <AppTextSecondary fontSizeMultiplier={0.8} style={{ color: atomColors.N70DavysGray }}>
      {children}
    </AppTextSecondary>
  );
}

const styles = StyleSheet.create({
  group: { marginBottom: 28 },
  inset: {
    paddingHorizontal: designSystemSizes.layout.gutter,
    gap: designSystemSizes.layout.spacing,
  },
  row: { flexDirection: "row", flexWrap: "wrap", alignItems: "center", gap: 16 },
});
