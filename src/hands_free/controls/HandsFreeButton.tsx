import { useEffect, useRef } from "react";
import { StyleSheet, View } from "react-native";
import type { ButtonColorSet } from "#/design/buttons/buttonStyles";
import { RoundButton } from "#/design/buttons/RoundButton";
import type { Icon } from "#/design/icons/Icon";
import {
  AmplitudePulse,
  type AmplitudePulseHandle,
} from "#/live_translate/microphone/AmplitudePulse";
import { MistAnimations } from "#/live_translate/microphone/MistAnimations";

export const HANDS_FREE_BUTTON_SIZE = 60;
/** The conversation measures loudness without a limit. A larger pulse would cover the newest bubble. */
const LOUDEST_SHOWN = 400;

/** State and action of the hands-free button. */
interface HandsFreeControl {
  accessibilityLabel?: string;
  disabled?: boolean;
  buttonColors?: ButtonColorSet;
  icon?: Icon;
  /** Loudness at the microphone. */
  amplitude?: number;
  /** Shows that the microphone is open. */
  showMist?: boolean;
  onPress?: () => void;
}

interface HandsFreeButtonProps {
  control: HandsFreeControl;
  buttonSize?: number;
}

export function HandsFreeButton({
  control,
  buttonSize = HANDS_FREE_BUTTON_SIZE,
}: HandsFreeButtonProps) {
  const { amplitude = 0, showMist = false } = control;
  const loudness = Math.min(amplitude, LOUDEST_SHOWN);
  const pulse = useRef<AmplitudePulseHandle>(null);
  useEffect(() => pulse.current?.animate(loudness, !showMist), [loudness, showMist]);
  return (
    <View testID={showMist ? "hands-free-listening" : undefined} style={styles.frame}>
      {showMist ? <AmplitudePulse ref={pulse} maxScale={1.3} /> : null}
      {showMist ? <MistAnimations isRecording /> : null}
      <RoundButton
        accessibilityLabel={control.accessibilityLabel}
        disabled={control.disabled}
        buttonColors={control.buttonColors}
        onPress={control.onPress}
        icon={control.icon}
        buttonSize={buttonSize}
        pressableStyle={{ borderRadius: buttonSize / 2 }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { alignItems: "center", justifyContent: "center" },
});
