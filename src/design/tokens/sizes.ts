import { StyleSheet } from "react-native";
import { isWebBuild } from "#/platform/target";

export const designSystemSizes = {
  layout: { gutter: 20, insetGutter: 24, spacing: 12, iconLabelSpacing: 16 },
} as const;

/** Keeps lists together on wide screens. */
export const pageColumn = { width: "100%", maxWidth: 720, alignSelf: "center" } as const;

export const tabBarSizes = {
  iconSize: 24,
  topPadding: 12,
  spacing: 8,
  /** Up to this size the labels fit beside each other on phones, and so stay alike. */
  largestLabel: 1.2,
} as const;

/** The smallest side of anything that takes a touch. */
export const MIN_PRESSABLE_SIZE = 48;

export const headerVariables = {
  scrollOffsetForFullTitleOpacity: 30,
  defaultHeight: 60,
  paddingTop: isWebBuild ? 12 : 6,
  tabScreenHeaderBottomMargin: 20,
  /** However large the texts are, a header's action never outgrows its title. */
  largestTitle: 1.5,
  largestAction: 1.2,
} as const;

export function getHeaderIconSize(isTablet: boolean, size: number): number {
  return isTablet ? size * 1.3 : size;
}

export const menuItemStyles = StyleSheet.create({
  menuItem: { flexDirection: "row", alignItems: "center", minHeight: 50, paddingVertical: 12 },
});
