/*
 * Draws a row of equal dots, one for each page, with the active one in the given color and the
 * others gray.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { atomColors } from "#/design/tokens/atomColors";

interface PageIndicatorProps {
  pages: number;
  activePage: number;
  color: string;
  style?: StyleProp<ViewStyle>;
}

/**
 * The active page counts from 0. A number outside the range is harmless: all dots just stay gray.
 */
export function PageIndicator({ pages, activePage, color, style }: PageIndicatorProps) {
  return (
    <View style={[styles.row, style]}>
      {Array.from({ length: pages }, (_, page) => (
        <View
          key={page}
          style={[
            styles.dot,
            { backgroundColor: page === activePage ? color : atomColors.N40LightGray },
          ]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", justifyContent: "center" },
  dot: { width: 9, height: 9, borderRadius: 4.5, margin: 4 },
});
