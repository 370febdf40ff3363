/*
 * Puts a header above a group of children and leaves a gap of 28 below, so that groups stand
 * apart.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { AppTextHeader } from "#/design/text/AppText";

export function MenuSection({ title, children }: { title?: string; children: ReactNode }) {
  return (
    <View style={styles.group}>
      <AppTextHeader>{title}</AppTextHeader>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ group: { marginBottom: 28 } });
