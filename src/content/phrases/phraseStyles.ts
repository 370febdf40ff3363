import { StyleSheet } from "react-native";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, MIN_PRESSABLE_SIZE, pageColumn } from "#/design/tokens/sizes";

const { gutter } = designSystemSizes.layout;

/** Shared by all that stands in a phrase's row. */
export const phraseStyles = StyleSheet.create({
  row: {
    ...pageColumn,
    flexDirection: "row",
    alignItems: "center",
    minHeight: 60,
    paddingHorizontal: gutter,
    paddingVertical: 12,
  },
  collapsed: {
    backgroundColor: atomColors.N10White,
    borderBottomWidth: 1,
    borderBottomColor: atomColors.N30Platinum,
  },
  /** A control whose touch area reaches into the row's spacing. */
  noHigher: { marginVertical: -MIN_PRESSABLE_SIZE / 4 },
  notice: { fontStyle: "italic" },
});
