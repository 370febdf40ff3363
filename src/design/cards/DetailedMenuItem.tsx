/*
 * Draws a menu row with a label and, if given, a dot, an icon, a detail and a subtext. Whether
 * `onPressed` is set decides the shell: a plain view, or a `Pressable` that is tinted while it is
 * held. Both shells hand the full props to the same content component, which looks at `onPressed`
 * again to decide whether the chevron shows. The rows keep no state of their own, so apart from
 * the press tint the look follows from the props alone.
 */
import type { ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { insideRing } from "#/design/buttons/insideRing";
import { NavigationFilledRightIcon } from "#/design/headers/NavigationFilledRightIcon";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";

interface DetailedMenuItemProps {
  text?: string;
  subtext?: string;
  boldText?: boolean;
  detail?: string;
  /** Makes the row pressable and shows the chevron. */
  onPressed?: () => void;
  /**
   * Labels the chevron, not the whole row, so it has no effect without `onPressed`.
   */
  buttonAccessibilityLabel?: string;
  icon?: ReactNode;
  showDetailOnSecondRow?: boolean;
  showActionIndicator?: boolean;
  chevronColorTheme?: "teal" | "blue";
  chevronSize?: number;
  disabled?: boolean;
  testID?: string;
}

/**
 * Each entry is spread into the chevron icon, so its keys must be names of props that the icon
 * takes.
 */
const chevronColors = {
  teal: { backgroundColor: atomColors.T20LightCyan, color: atomColors.T80LMRTealDark },
  blue: { backgroundColor: atomColors.B10FrostBlue, color: atomColors.B80LMRBlueDark },
};

export function DetailedMenuItem(props: DetailedMenuItemProps) {
  const { onPressed, testID } = props;
  // Without a handler there must be no button role and no focus stop, hence a plain view with the
  // same padding and height.
  if (!onPressed) {
    return (
      <View testID={testID} style={styles.row}>
        <RowContent {...props} />
      </View>
    );
  }
  return (
    <Pressable
      {...insideRing}
      role="button"
      onPress={onPressed}
      testID={testID}
      style={({ pressed }) => [styles.row, pressed && { backgroundColor: atomColors.N20Cultured }]}
    >
      <RowContent {...props} />
    </Pressable>
  );
}

/**
 * Returns a fragment, so the first line and the subtext become direct children of the row. The row
 * sets no direction and therefore stacks them.
 */
function RowContent({
  text,
  subtext,
  boldText = true,
  detail,
  onPressed,
  buttonAccessibilityLabel,
  icon,
  showDetailOnSecondRow,
  showActionIndicator,
  chevronColorTheme = "teal",
  chevronSize = 16,
  disabled,
}: DetailedMenuItemProps) {
  const Label = boldText ? AppTextBoldSecondary : AppTextSecondary;
  // An empty detail counts as none. Only a detail on the same line gives the label 20 of padding
  // on its right and is itself stretched and aligned to the right; on a second row it starts at
  // the left, under the label.
  const detailBesideLabel = !!detail && !showDetailOnSecondRow;
  // Otherwise screen readers would read the row's text twice.
  const chevronLabel = buttonAccessibilityLabel === text ? undefined : buttonAccessibilityLabel;
  return (
    <>
      <View style={styles.firstLine}>
        {showActionIndicator ? <View style={styles.dot} /> : null}
        {icon ? <View style={styles.icon}>{icon}</View> : null}
        <View style={showDetailOnSecondRow ? styles.stacked : styles.sideBySide}>
          <Label
            style={[
              styles.label,
              detailBesideLabel && styles.beforeDetail,
              disabled && styles.pale,
            ]}
          >
            {text}
          </Label>
          {detail ? (
            <AppTextSecondary style={[styles.pale, detailBesideLabel && styles.detail]}>
              {detail}
            </AppTextSecondary>
          ) : null}
        </View>
        {onPressed ? (
          <View aria-label={chevronLabel} role={chevronLabel ? "img" : undefined}>
            <NavigationFilledRightIcon
              width={chevronSize}
              height={chevronSize}
              {...chevronColors[chevronColorTheme]}
            />
          </View>
        ) : null}
      </View>
      {subtext ? (
        <AppTextSecondary style={[styles.pale, icon ? styles.subtext : null]}>
          {subtext}
        </AppTextSecondary>
      ) : null}
    </>
  );
}

/**
 * `sideBySide` and `stacked` both take the free width with `flex: 1`, which pushes the chevron to
 * the right end whichever of them is used.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 50,
    justifyContent: "center",
    paddingVertical: 12,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  firstLine: { flexDirection: "row", alignItems: "center" },
  dot: {
    width: 8,
    height: 8,
    borderRadius: 4,
    marginRight: 10,
    backgroundColor: atomColors.T70PersianGreen,
  },
  icon: { marginRight: designSystemSizes.layout.iconLabelSpacing },
  // Large texts go below each other.
  sideBySide: {
    flex: 1,
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    marginRight: 8,
  },
  stacked: { flex: 1, alignItems: "flex-start", marginRight: 8 },
  label: { flexShrink: 1, maxWidth: "100%" },
  beforeDetail: { paddingRight: 20 },
  pale: { color: theme.text.pale },
  detail: { flexGrow: 1, flexShrink: 1, textAlign: "right" },
  subtext: { paddingLeft: 40 },
});
