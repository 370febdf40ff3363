import { StyleSheet, View } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { AppSwitch } from "#/design/cards/AppSwitch";

interface PackageSettingRowProps {
  title: string;
  toggled: boolean;
  disabled: boolean;
  isFirst: boolean;
  onToggle: (isOn: boolean) => void;
}

export function PackageSettingRow(props: PackageSettingRowProps) {
  const { title, toggled, disabled, isFirst, onToggle } = props;
  return (
    <View style={[styles.row, !isFirst && styles.line, disabled && styles.disabled]}>
      <AppTextBoldSecondary style={styles.title}>{title}</AppTextBoldSecondary>
      <AppSwitch
        accessibilityLabel={title}
        value={toggled}
        disabled={disabled}
        onValueChange={onToggle}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
    minHeight: 72,
    marginHorizontal: designSystemSizes.layout.gutter,
    paddingVertical: 12,
  },
  line: { borderTopWidth: 1, borderTopColor: atomColors.N30Platinum },
  disabled: { opacity: 0.7 },
  title: { flex: 1 },
});
