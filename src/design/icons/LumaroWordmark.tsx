/*
 * Sets the mark and the name side by side, with all measures taken from `height`.
 */
import { StyleSheet, Text, View } from "react-native";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { LumaroMark } from "./LumaroMark";

/** The mark with the name; a picture, so it doesn't grow with the text size. */
export function LumaroWordmark({ height = 40, color }: { height?: number; color?: string }) {
  // At the default of 40 the gap is 8.8, the letters are 31.2 and the line is 40, as high as the
  // mark. The role and label let screen readers treat both parts as one picture.
  return (
    <View role="img" aria-label="Lumaro" style={[styles.row, { gap: height * 0.22 }]}>
      <LumaroMark width={height} height={height} color={color} />
      <Text
        allowFontScaling={false}
        style={[
          styles.name,
          {
            fontSize: height * 0.78,
            lineHeight: height,
            color: color ?? atomColors.T100DeepJungle,
          },
        ]}
      >
        Lumaro
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center" },
  name: {
    fontFamily: atomTypography.fontFamily,
    fontWeight: atomTypography.weight.heavy800,
    letterSpacing: -0.5,
  },
});
