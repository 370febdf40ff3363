import { CommonActions, useNavigation } from "@react-navigation/native";
import { useCallback, useEffect, useEffectEvent, useRef, useState } from "react";
import { Keyboard, StyleSheet, type TextInput, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useKeyboardSynchronizedNavigation } from "#/design/inputs/useKeyboardSynchronizedNavigation";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import type { AppNavigation, LiveTranslateRouteParams } from "#/routes/params";
import type { Culture, Language } from "#/services/records";
import { amplitudeLogger, AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogger";
import { DEFAULT_LIVE_TRANSLATE_ROLE } from "#/state/LiveTranslateRole";
import { getStore } from "#/state/storeHandle";
import {
  selectReplyTextToLiveTranslate,
  selectTextToLiveTranslate,
  setReplyTextToLiveTranslate,
  setTextToLiveTranslate,
} from "../liveTranslateSection";
import {
  checkMicrophonePermission,
  requestMicrophonePermission,
} from "../microphone/microphonePermission";
import { RecordAudioPermissionState } from "../microphone/RecordAudioPermissionState";
import { SimpleAudioRecorderButton } from "../microphone/SimpleAudioRecorderButton";
import type { BreakOff, TranscriptionUpdateKind } from "../microphone/SpeechInput";
import { useSpeechInput } from "../microphone/useSpeechInput";
import { forgetDraft, keepDraft, recallDraft } from "./drafts";
import { leaveWithTurn } from "./leaveWithTurn";
import { SpokenTurn } from "./SpokenTurn";
import { TypedTurn } from "./TypedTurn";
import { LONGEST_TURN } from "./turnLength";

interface LiveTranslateInputScreenProps {
  sourceLanguage: Language;
  dialectCultureCode?: Culture;
  params: LiveTranslateRouteParams;
}

const readStored = ({ isGlobal }: LiveTranslateRouteParams): string => {
  const state = getStore().getState();
  return isGlobal ? selectReplyTextToLiveTranslate(state) : selectTextToLiveTranslate(state);
};

const readFirstText = (params: LiveTranslateRouteParams): string =>
  recallDraft(params.cycleId) ??
  params.initialText ??
  (params.useStoredStateTranslation ? readStored(params) : "");

const LONGEST_TURN_MS = 90_000;

/** One side says or types what is to be translated. Speech goes on by itself once it has ended. */
export function LiveTranslateInputScreen(props: LiveTranslateInputScreenProps) {
  const { sourceLanguage, dialectCultureCode, params } = props;
  const { inputMode = "text", isGlobal = false } = params;
  const { inputRole = DEFAULT_LIVE_TRANSLATE_ROLE } = params;
  const isSpeech = inputMode === "speech";
  const navigation = useNavigation<AppNavigation>();
  const { bottom } = useSafeAreaInsets();
  const { isLowScreen } = useMediaQueries();
  const field = useRef<TextInput>(null);
  const { beginSubmitNavigation, runWhenKeyboardIsHidden } = useKeyboardSynchronizedNavigation({
    navigation,
    textInputRef: field,
  });
  const [text, setText] = useState(() => readFirstText(params));
  /** What a microphone brought, to tell whether it was corrected. */
  const transcribed = useRef(text);
  const [brokenOff, setBrokenOff] = useState<BreakOff>();
  const [isSubmitting, setIsSubmitting] = useState(false);
  /** What was spoken and awaits the user's return: the text as it was sent on, or one that couldn't be. */
  const spokenTurn = useRef<"sent" | "held">(undefined);
  const mayOnlyCheck = useRef(params.skipMicrophonePermissionRequest === true);
  const toText = useCallback(
    () => navigation.dispatch(CommonActions.setParams({ inputMode: "text" })),
    [navigation],
  );
  const grantMicrophone = useCallback(async () => {
    const isGranted = await askForMicrophone(mayOnlyCheck);
    // Typing remains.
    if (!isGranted && navigation.isFocused()) toText();
    return isGranted;
  }, [navigation, toText]);

  const submit = (turn: string) => {
    if (turn.trim() === "" || !beginSubmitNavigation()) return;
    setIsSubmitting(true);
    spokenTurn.current = isSpeech ? "sent" : undefined;
    getStore().dispatch((isGlobal ? setReplyTextToLiveTranslate : setTextToLiveTranslate)(turn));
    void amplitudeLogger.log(AmplitudeLogTypes.LIVE_TRANSLATE_INPUT_SUBMITTED, {
      cultureCode: sourceLanguage.languageCode,
      inputMode,
      amountOfCharacters: turn.length,
      changedAfterTranscription: turn !== transcribed.current,
      liveTranslateMode: isGlobal ? "reply" : "tab",
    });
    runWhenKeyboardIsHidden(() => leaveWithTurn(navigation, sourceLanguage.languageCode, params));
  };

  const hear = (heard: string, kind: TranscriptionUpdateKind) => {
    transcribed.current = heard;
    setText(heard);
    setBrokenOff(kind === "completed" ? undefined : kind);
    if (kind === "completed")
      void amplitudeLogger.log(AmplitudeLogTypes.LIVE_TRANSLATE_SPEECH_TRANSCRIBED, {
        sourceCultureCode: dialectCultureCode,
      });
    // Nobody who has left wants to be led on by what they said before.
    if (!navigation.isFocused()) spokenTurn.current = "held";
    else if (kind === "completed") submit(heard);
    else toText();
  };
  const canRecord = isSpeech && !isSubmitting;
  const speech = useSpeechInput({
    dialectCultureCode,
    canRecord,
    beginsByItself: true,
    longestMs: LONGEST_TURN_MS,
    longestText: LONGEST_TURN,
    onRequestPermissions: grantMicrophone,
    onTextTranscribed: hear,
  });
  const { cycleId } = params;
  const written = speech.text || text;
  useEffect(() => keepDraft(cycleId, written), [cycleId, written]);
  useEffect(() => () => forgetDraft(cycleId), [cycleId]);

  /** Whoever comes back finds what was heard in a field, ready to be corrected. */
  const comeBack = useEffectEvent(() => {
    setIsSubmitting(false);
    if (!spokenTurn.current) return;
    if (spokenTurn.current === "sent") {
      const stored = readStored(params);
      transcribed.current = stored;
      setText(stored);
    }
    spokenTurn.current = undefined;
    toText();
  });
  useEffect(() => navigation.addListener("focus", () => comeBack()), [navigation]);

  const toSpeech = () => {
    Keyboard.dismiss();
    navigation.dispatch(CommonActions.setParams({ inputMode: "speech" }));
  };
  const named = { language: sourceLanguage, dialectCultureCode };
  return (
    <AppKeyboardAvoidingView>
      <View
        style={[
          styles.page,
          isLowScreen && styles.sideBySide,
          { paddingBottom: Math.max(bottom, 32) },
        ]}
      >
        {isSpeech ? (
          <SpokenTurn
            {...named}
            role={inputRole}
            text={speech.text}
            isRecording={speech.phase === "recording"}
            isWaiting={speech.phase === "idle" && !isSubmitting}
          />
        ) : (
          <TypedTurn
            {...named}
            role={inputRole}
            fieldRef={field}
            text={text}
            brokenOff={brokenOff}
            onChange={(typed) => {
              setText(typed);
              setBrokenOff(undefined);
            }}
            onSubmit={() => submit(text)}
            onSpeak={sourceLanguage.capabilities.transcription ? toSpeech : undefined}
          />
        )}
        {canRecord && (
          <View style={[styles.microphone, isLowScreen && styles.beside]}>
            <SimpleAudioRecorderButton
              speech={speech}
              inputRole={inputRole}
              buttonStyle={styles.button}
            />
          </View>
        )}
      </View>
    </AppKeyboardAvoidingView>
  );
}

/** The caller may just have been given the microphone: then it isn't asked for again. */
async function askForMicrophone(mayOnlyCheck: { current: boolean }): Promise<boolean> {
  const { Granted } = RecordAudioPermissionState;
  const isFirst = mayOnlyCheck.current;
  mayOnlyCheck.current = false;
  if (isFirst && (await checkMicrophonePermission()) === Granted) return true;
  return (await requestMicrophonePermission()) === Granted;
}

const styles = StyleSheet.create({
  page: {
    ...pageColumn,
    flex: 1,
    paddingHorizontal: designSystemSizes.layout.gutter,
    backgroundColor: atomColors.N10White,
  },
  microphone: { height: "25%", minHeight: 110, alignItems: "center", justifyContent: "center" },
  sideBySide: { flexDirection: "row", gap: 16 },
  beside: { width: 110, height: "100%" },
  button: { width: 70, height: 70 },
});
