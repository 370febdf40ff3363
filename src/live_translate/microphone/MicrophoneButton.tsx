import Mic from "lucide-react-native/icons/mic";
import MicOff from "lucide-react-native/icons/mic-off";
import Square from "lucide-react-native/icons/square";
import { type Ref, useEffect, useEffectEvent, useRef } from "react";
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { buttonColorSet } from "#/design/buttons/buttonStyles";
import { RoundButton } from "#/design/buttons/RoundButton";
import { atomColors as c } from "#/design/tokens/atomColors";
import { page } from "#/platform/page";
import type { AppTextKey } from "#/texts/AppTextKey";
import { useAppText } from "#/texts/appText";
import { AmplitudePulse, type AmplitudePulseHandle } from "./AmplitudePulse";
import { MistAnimations } from "./MistAnimations";

interface MicrophoneButtonProps {
  isRecording: boolean;
  isLoading: boolean;
  showStopButton: boolean;
  canRecord: boolean;
  canStop: boolean;
  /** The size of the round button, and styles for its place. */
  buttonStyle?: StyleProp<ViewStyle>;
  backgroundColor: string;
  iconColor: string;
  pressedButtonColors: { backgroundColor: string; color: string };
  amplitudeBoxRef?: Ref<AmplitudePulseHandle>;
  amplitudeBoxMaxScale?: number;
  /** What screen readers call the microphone. */
  recordLabel?: AppTextKey;
  onStartRecording: () => void;
  onStopRecording: () => void;
}

const DOUBLE_PRESS_MS = 400;

const { N10White: white, N20Cultured, N70DavysGray, R60LmrRedLight, R70RossoCorsa } = c;
const stopColors = buttonColorSet(
  [white, R60LmrRedLight],
  [white, R70RossoCorsa],
  [white, c.N40LightGray],
);
const grey = buttonColorSet(
  [N70DavysGray, N20Cultured],
  [N70DavysGray, N20Cultured],
  [N70DavysGray, N20Cultured],
);

/** Starts and stops the recording, and shows its loudness. */
export function MicrophoneButton({ amplitudeBoxRef, ...props }: MicrophoneButtonProps) {
  const { isRecording, isLoading, showStopButton, canRecord, canStop, buttonStyle } = props;
  const { backgroundColor, iconColor, pressedButtonColors: pressed } = props;
  const recordLabel = useAppText(props.recordLabel ?? "liveTranslate_tapMicrophone");
  const stopLabel = useAppText("done");
  const stop = useDeliberateStop(showStopButton, props.onStopRecording);
  const pressStop = useEffectEvent(stop);
  const isStoppable = showStopButton && canStop;
  useEffect(
    () => (isStoppable ? page.onUnfocusedPress(() => pressStop()) : undefined),
    [isStoppable],
  );
  const shared = { loading: isLoading, pressableStyle: [styles.round, buttonStyle], iconSize: 28 };
  return (
    <View style={buttonStyle}>
      {isRecording && !isLoading ? (
        <AmplitudePulse ref={amplitudeBoxRef} maxScale={props.amplitudeBoxMaxScale} />
      ) : null}
      {isRecording && !isLoading ? <MistAnimations isRecording /> : null}
      {showStopButton ? (
        <RoundButton
          {...shared}
          icon={StopIcon}
          buttonColors={stopColors}
          disabled={!canStop}
          accessibilityLabel={stopLabel}
          testID="microphone-stop"
          onPress={stop}
        />
      ) : (
        <RoundButton
          {...shared}
          icon={canRecord ? Mic : MicOff}
          buttonColors={
            canRecord
              ? buttonColorSet(
                  [iconColor, backgroundColor],
                  [pressed.color, pressed.backgroundColor],
                  [iconColor, backgroundColor],
                )
              : grey
          }
          accessibilityLabel={recordLabel}
          testID="microphone-record"
          onPress={props.onStartRecording}
        />
      )}
    </View>
  );
}

/** The microphone may open between the two presses of a double press, and the second one must not stop it. */
function useDeliberateStop(isStopShown: boolean, onStop: () => void): () => void {
  const shownAt = useRef(0);
  useEffect(() => {
    if (isStopShown) shownAt.current = Date.now();
  }, [isStopShown]);
  return () => {
    if (Date.now() - shownAt.current > DOUBLE_PRESS_MS) onStop();
  };
}

function StopIcon({ color, width, height }: { color?: string; width?: number; height?: number }) {
  return <Square color={color} fill={color} width={width} height={height} />;
}

const styles = StyleSheet.create({
  round: { borderRadius: 100 },
});
