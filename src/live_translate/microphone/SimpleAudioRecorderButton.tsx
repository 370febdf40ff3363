import {
  type Ref,
  useCallback,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { Keyboard, type StyleProp, type ViewStyle } from "react-native";
import type { LiveTranslateRole } from "#/state/sheets";
import { useAppSelector } from "#/state/storeAccess";
import { getLiveTranslateRoleColors } from "#/live_translate/look/roleColors";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { appState } from "#/platform/appState";
import { useWhenLeft } from "#/routes/useWhenLeft";
import type { Culture } from "#/services/records";
import { amplitudeLogger, AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogger";
import type { AmplitudePulseHandle } from "./AmplitudePulse";
import { MicrophoneButton } from "./MicrophoneButton";
import { playStopRecordingSound } from "./recordingCues";
import { SpeechInput, type SpeechInputPhase, type TranscriptionUpdateKind } from "./SpeechInput";
import { prepareRecording, speechInputMeans } from "./speechInputMeans";

const LONGEST_TURN_MS = 90_000;
const LONGEST_DICTATION_MS = 240_000;

export interface SimpleAudioRecorderButtonHandle {
  /** Does what a press on the button does while it records. */
  stopRecording: () => void;
}

interface SimpleAudioRecorderButtonProps {
  ref?: Ref<SimpleAudioRecorderButtonHandle>;
  /** Of the speech. Without it nothing can be recorded. */
  dialectCultureCode?: Culture;
  /** Asked at every start. */
  onRequestPermissions: () => Promise<boolean>;
  onTextTranscribed: (text: string, kind: TranscriptionUpdateKind) => void;
  /** Both are kept by the parent. */
  isRecording?: boolean;
  setIsRecording: (isRecording: boolean) => void;
  isTranscribing: boolean;
  setIsTranscribing: (isTranscribing: boolean) => void;
  canRecord?: boolean;
  /** Keeps a recording from being stopped by hand. */
  isDisabled?: boolean;
  inputRole: LiveTranslateRole;
  buttonStyle?: StyleProp<ViewStyle>;
  /** Begins at a press only, and lasts longer. Otherwise the button records as soon as it is there. */
  dictationFeature?: boolean;
}

/** Turns speech into text while somebody speaks. */
export function SimpleAudioRecorderButton({ ref, ...props }: SimpleAudioRecorderButtonProps) {
  const {
    isRecording = false,
    isTranscribing,
    isDisabled = false,
    dictationFeature = false,
  } = props;
  const canRecord = props.canRecord !== false && !!props.dialectCultureCode;
  const beginsByItself = canRecord && !dictationFeature;
  const amplitude = useRef<AmplitudePulseHandle>(null);
  const [phase, setPhase] = useState<SpeechInputPhase>(beginsByItself ? "starting" : "idle");
  const input = useSpeechInput(props, canRecord, setPhase, amplitude);

  // The first to end: a button that goes away is no screen that is left.
  useEffect(() => () => input.dispose(), [input]);
  useEffect(prepareRecording, []);
  useEffect(() => {
    if (beginsByItself) void input.start();
  }, [input, beginsByItself]);
  useEffect(
    () =>
      appState.subscribe((state) => {
        if (state !== "active") input.abandon();
      }),
    [input],
  );
  useWhenLeft(
    useCallback(() => {
      if (input.leaveScreen()) playStopRecordingSound("stop-bad");
    }, [input]),
  );
  useImperativeHandle(ref, () => ({ stopRecording: () => void input.stop() }), [input]);

  const colors = getLiveTranslateRoleColors(props.inputRole);
  return (
    <MicrophoneButton
      isRecording={isRecording}
      isLoading={isTranscribing || phase === "starting"}
      showStopButton={phase === "recording"}
      canRecord={canRecord}
      canStop={!isDisabled}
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

function useSpeechInput(
  props: SimpleAudioRecorderButtonProps,
  canRecord: boolean,
  onPhase: (phase: SpeechInputPhase) => void,
  amplitude: { current: AmplitudePulseHandle | null },
): SpeechInput {
  const organizationId = useAppSelector(selectCurrentOrganization)?.id;
  const [input] = useState(() => new SpeechInput(speechInputMeans));
  useLayoutEffect(() => {
    const { dialectCultureCode, dictationFeature, onTextTranscribed } = props;
    input.setParent({
      ...props,
      organizationId,
      canRecord,
      longestMs: dictationFeature ? LONGEST_DICTATION_MS : LONGEST_TURN_MS,
      onTextTranscribed: (text, kind) => {
        onTextTranscribed(text, kind);
        if (kind !== "completed") return;
        const event = dictationFeature
          ? AmplitudeLogTypes.DICTATION_SPEECH_TRANSCRIBED
          : AmplitudeLogTypes.LIVE_TRANSLATE_SPEECH_TRANSCRIBED;
        void amplitudeLogger.log(event, { sourceCultureCode: dialectCultureCode });
      },
      onPhase,
      onLevel: (level) => amplitude.current?.animate(level, level === 0),
    });
  });
  return input;
}
