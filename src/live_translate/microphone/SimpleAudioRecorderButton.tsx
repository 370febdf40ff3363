import { Keyboard, type StyleProp, type ViewStyle } from "react-native";
import { getLiveTranslateRoleColors } from "#/live_translate/look/roleColors";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { MicrophoneButton } from "./MicrophoneButton";
import type { useSpeechInput } from "./useSpeechInput";

interface SimpleAudioRecorderButtonProps {
  speech: ReturnType<typeof useSpeechInput>;
  /** Keeps a recording from being stopped by hand. */
  isDisabled?: boolean;
  inputRole: LiveTranslateRole;
  buttonStyle?: StyleProp<ViewStyle>;
}

/** Starts and stops a recording that becomes text. */
export function SimpleAudioRecorderButton(props: SimpleAudioRecorderButtonProps) {
  const { input, phase, canRecord, amplitude } = props.speech;
  const colors = getLiveTranslateRoleColors(props.inputRole);
  return (
    <MicrophoneButton
      isRecording={phase === "recording"}
      isLoading={phase === "starting" || phase === "stopping"}
      showStopButton={phase === "recording"}
      canRecord={canRecord}
      canStop={!props.isDisabled}
      buttonStyle={props.buttonStyle}
      backgroundColor={colors.backgroundColor}
      iconColor={colors.actionIconColor}
      pressedButtonColors={colors.pressedButtonColors}
      amplitudeBoxRef={amplitude}
      onStartRecording={() => {
        Keyboard.dismiss();
        void input.start();
      }}
      onStopRecording={() => void input.stop()}
    />
  );
}
