/*
 * Draws one icon button of the lab's header, with its size taken from the device kind and its
 * colour from its state. The same size goes to the pressable and to the glyph, so both agree on a
 * tablet and on a phone.
 */
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import type { Icon } from "#/design/icons/Icon";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize } from "#/design/tokens/sizes";

interface HeaderIconButtonProps {
  /** In English, like all labels that only the lab has. */
  label: string;
  icon: Icon;
  baseSize?: number;
  isSelected?: boolean;
  /** It lines up with the edge of the page. */
  isLast?: boolean;
  disabled: boolean;
  onPress: () => void;
}

export function HeaderIconButton(props: HeaderIconButtonProps) {
  const { label, icon: Glyph, baseSize = 22, isSelected = false, isLast, disabled } = props;
  const { isTablet } = useMediaQueries();
  const size = getHeaderIconSize(isTablet, baseSize);
  // Being disabled or pressed overrides this colour with grey, so a selected button looks selected
  // only at rest; the accessibility state still tells that it is selected.
  const color = isSelected ? atomColors.T80LMRTealDark : atomColors.N80Jet;
  return (
    <PressableIcon
      iconWidth={size}
      accessibilityLabel={label}
      accessibilityState={{ selected: isSelected }}
      pressAreaAlignment={isLast ? PressAreaAlignment.Right : undefined}
      disabled={disabled}
      onPress={props.onPress}
    >
      {({ pressed }) => (
        <Glyph
          width={size}
          height={size}
          color={disabled || pressed ? atomColors.N60SpanishGray : color}
        />
      )}
    </PressableIcon>
  );
}
