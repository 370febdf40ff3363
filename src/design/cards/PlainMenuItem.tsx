/*
 * Draws a pressable menu row with an optional icon on the left and any element on the right.
 * Unlike a row that turns into a plain view without a handler, it is a button in every case, and
 * `disabled` is what stops presses.
 */
import type { ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { insideRing } from "#/design/buttons/insideRing";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, menuItemStyles } from "#/design/tokens/sizes";

interface PlainMenuItemProps {
  text?: string;
  boldText?: boolean;
  onPressed?: () => void;
  icon?: ReactNode;
  rightAdornment?: ReactNode;
  disabled?: boolean;
  testID?: string;
}

export function PlainMenuItem(props: PlainMenuItemProps) {
  const { text, boldText = true, onPressed, icon, rightAdornment, disabled, testID } = props;
  const Label = boldText ? AppTextBoldSecondary : AppTextSecondary;
  // The style is a function because it depends on the press state. The dimming to 0.7 is on the
  // whole row, so it covers the icon and the right adornment as well as the label.
  return (
    <Pressable
      {...insideRing}
      role="button"
      aria-disabled={disabled || undefined}
      disabled={disabled}
      onPress={onPressed}
      testID={testID}
      style={({ pressed }) => [
        menuItemStyles.menuItem,
        styles.row,
        pressed && { backgroundColor: atomColors.N20Cultured },
        disabled && { opacity: 0.7 },
      ]}
    >
      {icon}
      <Label
        style={[
          styles.label,
          icon ? styles.besideIcon : null,
          rightAdornment ? styles.beforeAdornment : null,
        ]}
      >
        {text}
      </Label>
      {rightAdornment ? <View>{rightAdornment}</View> : null}
    </Pressable>
  );
}

/**
 * The label's `flex: 1` takes the free width, which keeps the adornment at the right edge and
 * makes a long text wrap before it.
 */
const styles = StyleSheet.create({
  row: { paddingHorizontal: designSystemSizes.layout.gutter },
  label: { flex: 1 },
  besideIcon: { marginLeft: designSystemSizes.layout.iconLabelSpacing },
  beforeAdornment: { marginRight: 12 },
});
