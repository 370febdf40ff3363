/*
 * Draws a cross in a pressable header icon and hands each press to its caller, which also supplies
 * the label, as the cross has no text to read out.
 */
import X from "lucide-react-native/icons/x";
import { View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize } from "#/design/tokens/sizes";

interface CrossButtonProps {
  accessibilityLabel: string;
  onPress: () => void;
}

/** Stands at the left of a header, in place of the way back. */
export function CrossButton({ accessibilityLabel, onPress }: CrossButtonProps) {
  const { isTablet } = useMediaQueries();
  // The same size goes to the press area and to the drawing, so that the alignment at the left is
  // worked out for the cross that is really shown.
  const size = getHeaderIconSize(isTablet, 20);
  return (
    <PressableIcon
      iconWidth={size}
      pressAreaAlignment={PressAreaAlignment.Left}
      accessibilityLabel={accessibilityLabel}
      onPress={onPress}
    >
      {({ pressed }) => (
        <View style={{ opacity: pressed ? 0.8 : 1 }}>
          <X width={size} height={size} color={atomColors.N90EerieBlack} />
        </View>
      )}
    </PressableIcon>
  );
}
