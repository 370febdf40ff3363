import Volume2 from "lucide-react-native/icons/volume-2";
import VolumeX from "lucide-react-native/icons/volume-x";
import { Pressable, StyleSheet } from "react-native";
import { atomColors } from "#/design/tokens/atomColors";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { useAppSelector } from "#/state/storeAccess";
import { selectIsAllowedToUseLiveTranslate } from "#/live_translate/liveTranslateSection";

interface HandsFreeAutoplayButtonProps {
  accessibilityLabel: string;
  autoplayEnabled: boolean;
  buttonSize?: number;
  /** The running conversation hasn't confirmed the last change yet. */
  isUpdatePending: boolean;
  onToggle: (enabled: boolean) => void;
}

/** Switches automatic playback on and off. */
export function HandsFreeAutoplayButton(props: HandsFreeAutoplayButtonProps) {
  const { accessibilityLabel, autoplayEnabled, isUpdatePending, onToggle } = props;
  const { buttonSize = MIN_PRESSABLE_SIZE } = props;
  const isAllowed = useAppSelector(selectIsAllowedToUseLiveTranslate);
  const disabled = !isAllowed || isUpdatePending;
  const Glyph = autoplayEnabled ? Volume2 : VolumeX;
  const iconSize = (buttonSize / 60) * 24;
  return (
    <Pressable
      role="switch"
      aria-label={accessibilityLabel}
      aria-checked={autoplayEnabled}
      aria-busy={isUpdatePending}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={() => onToggle(!autoplayEnabled)}
      style={({ pressed }) => [
        styles.button,
        { minWidth: buttonSize, minHeight: buttonSize, borderRadius: buttonSize / 2 },
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
    >
      <Glyph
        width={iconSize}
        height={iconSize}
        color={autoplayEnabled ? atomColors.T90Skobeloff : atomColors.N80Jet}
      />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    alignItems: "center",
    justifyContent: "center",
    backgroundColor: atomColors.T10MintCream,
  },
  pressed: { backgroundColor: atomColors.T20LightCyan },
  disabled: { opacity: 0.4 },
});
