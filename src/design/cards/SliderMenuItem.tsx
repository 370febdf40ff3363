/*
 * Draws a menu row with a label above a full-width slider. The value stays with the caller: it
 * comes in as `currentValue`, and changes go out through `updateValue`, which is called during a
 * drag and not just at its end.
 */
import { StyleSheet, View } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { designSystemSizes, menuItemStyles } from "#/design/tokens/sizes";
import { Slider } from "./Slider";

interface SliderMenuItemProps {
  text: string;
  currentValue: number;
  updateValue: (value: number) => void;
  minimumValue: number;
  maximumValue: number;
  step: number;
}

/**
 * `range` collects the minimum, maximum and step and passes them on unchanged. The visible text
 * doubles as the slider's accessibility label, since the slider shows no text itself.
 */
export function SliderMenuItem({ text, currentValue, updateValue, ...range }: SliderMenuItemProps) {
  return (
    <View style={[menuItemStyles.menuItem, styles.column]}>
      <AppTextBoldSecondary>{text}</AppTextBoldSecondary>
      <View style={styles.slider}>
        <Slider
          {...range}
          value={currentValue}
          onValueChange={updateValue}
          accessibilityLabel={text}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  column: {
    flexDirection: "column",
    alignItems: "flex-start",
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  slider: { width: "100%", marginTop: 20 },
});
