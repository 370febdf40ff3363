import { Pressable, type StyleProp, StyleSheet, type ViewStyle } from "react-native";
import type { Icon } from "#/design/icons/Icon";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";

export const PillIconColorProfile = { Primary: "primary", Secondary: "secondary" } as const;
export type PillIconColorProfile = (typeof PillIconColorProfile)[keyof typeof PillIconColorProfile];

interface PillIconProps {
  onPress: () => void;
  icon: Icon;
  selected: boolean;
  colorProfile?: PillIconColorProfile;
  pressableStyle?: StyleProp<ViewStyle>;
  accessibilityLabel: string;
}

const profileColors = { primary: theme.primary, secondary: atomColors.R80LmrRedDark };

/** A round button that can be selected. */
export function PillIcon(props: PillIconProps) {
  const { icon: PillDrawing, selected, colorProfile = PillIconColorProfile.Primary } = props;
  const { isTablet } = useMediaQueries();
  const scale = isTablet ? 1.3 : 1;
  const color = profileColors[colorProfile];
  const side = MIN_PRESSABLE_SIZE * scale;
  return (
    <Pressable
      role="button"
      aria-label={props.accessibilityLabel}
      aria-pressed={selected}
      // React Native ignores `aria-pressed`.
      aria-selected={selected}
      onPress={props.onPress}
      style={({ pressed }) => [
        styles.pill,
        { minWidth: side, minHeight: side, borderColor: color },
        selected && { backgroundColor: color },
        pressed && styles.pressed,
        props.pressableStyle,
      ]}
    >
      <PillDrawing
        width={24 * scale}
        height={24 * scale}
        color={selected ? atomColors.N10White : color}
      />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pill: {
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 40,
    // Filled, it covers the border too, so that the icon doesn't move.
    borderWidth: 3,
    backgroundColor: atomColors.N10White,
  },
  pressed: { opacity: 0.7 },
});
