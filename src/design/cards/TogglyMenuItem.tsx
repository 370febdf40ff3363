import { StyleSheet, View } from "react-native";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, menuItemStyles } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { AppSwitch } from "#/design/cards/AppSwitch";

interface TogglyMenuItemProps {
  text: string;
  onToggle: (isOn: boolean) => void;
  toggled: boolean;
  disabled?: boolean;
  variant?: "default" | "card";
}

/** A setting that is on or off. Like the other menu rows it keeps its own distance from the page's edges. */
export function TogglyMenuItem(props: TogglyMenuItemProps) {
  const { text, onToggle, toggled, disabled, variant = "default" } = props;
  const isCard = variant === "card";
  const Title = isCard ? AppTextSecondary : AppTextBoldSecondary;
  return (
    <View style={[menuItemStyles.menuItem, isCard ? styles.card : styles.row]}>
      {/* Wraps instead of being cut off, since the user must be able to read all of it. */}
      <Title style={[styles.title, isCard && styles.onCard, disabled && styles.disabled]}>
        {text}
      </Title>
      <AppSwitch
        accessibilityLabel={text}
        value={toggled}
        disabled={disabled}
        onValueChange={onToggle}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: designSystemSizes.layout.gutter },
  card: {
    minHeight: 56,
    marginHorizontal: designSystemSizes.layout.gutter,
    marginBottom: 12,
    paddingHorizontal: 16,
    borderRadius: 16,
    backgroundColor: atomColors.N30Platinum,
  },
  title: { flex: 1, marginRight: 12 },
  onCard: { color: atomColors.N90EerieBlack },
  disabled: { color: theme.text.pale },
});
