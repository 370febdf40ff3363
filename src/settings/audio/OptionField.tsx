import { Pressable, StyleSheet, View } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";

export interface OptionStyles {
  selectedBackground: string;
  selectedBorder: string;
  selectedText: string;
  idleBackground: string;
  idleBorder: string;
  idleText: string;
}

interface OptionFieldProps<Value extends string | number> {
  label: string;
  selectedValue: Value;
  onSelect: (value: Value) => void;
  options: readonly { label: string; value: Value }[];
  optionStyles: OptionStyles;
}

/** One of a few values, side by side. */
export function OptionField<Value extends string | number>(props: OptionFieldProps<Value>) {
  const { label, selectedValue, onSelect, options, optionStyles: colors } = props;
  return (
    <View role="radiogroup" aria-label={label}>
      <AppTextBoldSecondary style={styles.label}>{label}</AppTextBoldSecondary>
      <View style={styles.row}>
        {options.map((option) => {
          const isSelected = option.value === selectedValue;
          const look = {
            backgroundColor: isSelected ? colors.selectedBackground : colors.idleBackground,
            borderColor: isSelected ? colors.selectedBorder : colors.idleBorder,
          };
          return (
            <Pressable
              key={option.value}
              role="radio"
              aria-checked={isSelected}
              onPress={() => onSelect(option.value)}
              style={({ pressed }) => [styles.option, look, pressed && { opacity: 0.8 }]}
            >
              <AppTextBoldSecondary
                numberOfLines={1}
                adjustsFontSizeToFit
                minimumFontScale={0.8}
                style={{ color: isSelected ? colors.selectedText : colors.idleText }}
              >
                {option.label}
              </AppTextBoldSecondary>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  label: { marginBottom: 12, color: atomColors.N90EerieBlack },
  row: { flexDirection: "row", gap: 8 },
  option: {
    flex: 1,
    minHeight: 48,
    alignItems: "center",
    justifyContent: "center",
    paddingHorizontal: 6,
    borderWidth: 1,
    borderRadius: 12,
  },
});
