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

/** Selects one of a few values, side by side as far as their labels fit. */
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
                style={[styles.text, { color: isSelected ? colors.selectedText : colors.idleText }]}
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
  row: { flexDirection: "row", flexWrap: "wrap", gap: 8 },
  text: { textAlign: "center" },
  option: {
    flexGrow: 1,
    maxWidth: "100%",
    minHeight: 48,
    alignItems: "center",
    justifyContent: "center",
    paddingHorizontal: 8,
    paddingVertical: 8,
    borderWidth: 1,
    borderRadius: 12,
  },
});
