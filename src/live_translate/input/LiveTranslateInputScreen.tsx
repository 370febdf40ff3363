/*
 * Runs the input of one turn from the first word to the submission. The route's `inputMode`
 * decides whether the spoken or the typed view is shown, so switching between them means changing
 * the route's params. Recognized and typed text both go into the turn's draft in the store, and
 * submitting turns the draft into the turn's text and leaves the screen. Refs remember what was
 * recognized and how a spoken turn ended, for the moment the user comes back. A turn that was
 * never submitted is dropped on unmount.
 */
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
import { useAppDispatch } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { changeTurn, dropTurn, selectTurn } from "../liveTranslateSection";
import { requestMicrophonePermission } from "../microphone/microphonePermission";
import { RecordAudioPermissionState } from "../microphone/RecordAudioPermissionState";
import { SimpleAudioRecorderButton } from "../microphone/SimpleAudioRecorderButton";
import type { BreakOff, TranscriptionUpdateKind } from "../microphone/SpeechInput";
import { useSpeechInput } from "../microphone/useSpeechInput";
import type { SpokenTurn as Turn } from "../turns/SpokenTurn";
import { fitChange } from "./fitChange";
import { leaveWithTurn } from "./leaveWithTurn";
import { SpokenTurn } from "./SpokenTurn";
import { TypedTurn } from "./TypedTurn";
import { LONGEST_TURN } from "./turnLength";

interface LiveTranslateInputScreenProps {
  turn: Turn;
  sourceLanguage: Language;
  dialectCultureCode?: Culture;
  params: LiveTranslateRouteParams;
}

/**
 * Ninety seconds, handed to the speech input as the limit of one recording.
 */
const LONGEST_TURN_MS = 90_000;

/** Takes one turn, spoken or typed. A spoken turn is submitted when its recording ends. */
export function LiveTranslateInputScreen(props: LiveTranslateInputScreenProps) {
  const { turn, sourceLanguage, dialectCultureCode, params } = props;
  // A missing draft falls back to the submitted text, but an empty draft counts. With the text
  // "Hello", an undefined draft shows "Hello", while "" shows an empty field, so a user can clear
  // a submitted text.
  const { id, speaker, text: sentText, draft: text = sentText } = turn;
  const { inputMode = "text" } = params;
  const isSpeech = inputMode === "speech";
  const navigation = useNavigation<AppNavigation>();
  const { bottom } = useSafeAreaInsets();
  const { isLowScreen } = useMediaQueries();
  const field = useRef<TextInput>(null);
  const { beginSubmitNavigation, runWhenKeyboardIsHidden } = useKeyboardSynchronizedNavigation({
    navigation,
    textInputRef: field,
  });
  const dispatch = useAppDispatch();
  // Touches the draft alone: the submitted text stays until the next submission. Without a reason,
  // `brokenOff` is passed as undefined.
  const write = useCallback(
    (draft: string, brokenOff?: BreakOff) => void dispatch(changeTurn({ id, draft, brokenOff })),
    [dispatch, id],
  );
  /** The recognized text, to tell whether the user has changed it. */
  const transcribed = useRef(text);
  const [isSubmitting, setIsSubmitting] = useState(false);
  /**
   * Set after a spoken turn until the user returns to this screen. "sent": it was submitted. "held": it arrived after
   * the user had left.
   */
  const spokenTurn = useRef<"sent" | "held">(undefined);
  const toText = useCallback(
    () => navigation.dispatch(CommonActions.setParams({ inputMode: "text" })),
    [navigation],
  );
  // The user may leave while the permission is being asked for, so the switch to text happens only
  // if this screen still has the focus.
  const grantMicrophone = useCallback(async () => {
    const isGranted = (await requestMicrophonePermission()) === RecordAudioPermissionState.Granted;
    // Without a microphone the user can still type.
    if (!isGranted && navigation.isFocused()) toText();
    return isGranted;
  }, [navigation, toText]);

  const submit = (finished: string) => {
    // Blank text is refused first, so that no navigation begins for it. If `beginSubmitNavigation`
    // returns false, nothing is changed or logged either.
    if (finished.trim() === "" || !beginSubmitNavigation()) return;
    setIsSubmitting(true);
    spokenTurn.current = isSpeech ? "sent" : undefined;
    // The empty `translation` object matters: it marks the turn as submitted, and the clean-up
    // below drops a turn that has none. Clearing the draft makes the new text the one that is
    // shown.
    const sent = { text: finished, draft: undefined, brokenOff: undefined, translation: {} };
    dispatch(changeTurn({ id, ...sent }));
    void amplitudeLogger.log(AmplitudeLogTypes.LIVE_TRANSLATE_INPUT_SUBMITTED, {
      cultureCode: sourceLanguage.languageCode,
      inputMode,
      amountOfCharacters: finished.length,
      changedAfterTranscription: finished !== transcribed.current,
      liveTranslateMode: turn.questionId === undefined ? "tab" : "reply",
    });
    // Leaving waits for the keyboard, and `isSubmitting` keeps the microphone off meanwhile.
    runWhenKeyboardIsHidden(() => leaveWithTurn(navigation, id, params));
  };

  // Receives the recognized text with the way the recording ended. A completed text is submitted
  // at once, while one that was broken off goes to the text field with its reason. `submit` gets
  // `heard` directly, since `text` still holds the value of the current render.
  const hear = (heard: string, kind: TranscriptionUpdateKind) => {
    transcribed.current = heard;
    write(heard, kind === "completed" ? undefined : kind);
    if (kind === "completed")
      void amplitudeLogger.log(AmplitudeLogTypes.LIVE_TRANSLATE_SPEECH_TRANSCRIBED, {
        sourceCultureCode: dialectCultureCode,
      });
    // A text that arrives after the user has left isn't submitted.
    if (!navigation.isFocused()) spokenTurn.current = "held";
    else if (kind === "completed") submit(heard);
    else toText();
  };
  /**
   * The browser's back button may lead to a spoken turn that has its text already. That is shown before anything is
   * recorded.
   */
  const [isFound, setIsFound] = useState(isSpeech && text !== "");
  // Also decides whether the microphone button is shown. A submitted or found text closes it until
  // the user returns or asks to speak again.
  const canRecord = isSpeech && !isSubmitting && !isFound;
  const speech = useSpeechInput({
    dialectCultureCode,
    canRecord,
    beginsByItself: true,
    longestMs: LONGEST_TURN_MS,
    longestText: LONGEST_TURN,
    onRequestPermissions: grantMicrophone,
    onTextTranscribed: hear,
  });
  // `isFound` stays true after this switch, and `toSpeech` has to clear it.
  useEffect(() => {
    if (isFound && isSpeech) toText();
  }, [isFound, isSpeech, toText]);
  // Drops a turn that was never submitted when its screen closes.
  useEffect(
    () => () => {
      // Asks the store at closing time, because the `turn` of an earlier render may not show the
      // submission yet.
      if (!selectTurn(getStore().getState(), id)?.translation) dispatch(dropTurn(id));
    },
    [dispatch, id],
  );

  /** When the user returns, a spoken text is in the text field, ready to be corrected. */
  const comeBack = useEffectEvent(() => {
    // Applies to typed turns too, which would otherwise come back with `isSubmitting` still set.
    // The rest is for spoken turns: the shown text becomes the new basis for telling whether the
    // user has changed it.
    setIsSubmitting(false);
    if (!spokenTurn.current) return;
    transcribed.current = text;
    spokenTurn.current = undefined;
    toText();
  });
  // `addListener` returns its own unsubscribe function, which the effect hands on as its clean-up.
  // The effect event sees the latest text without subscribing again.
  useEffect(() => navigation.addListener("focus", () => comeBack()), [navigation]);

  const toSpeech = () => {
    Keyboard.dismiss();
    // If this stayed true, the effect above would switch straight back to text.
    setIsFound(false);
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
            role={speaker}
            text={speech.text}
            isRecording={speech.phase === "recording"}
            isWaiting={speech.phase === "idle" && !isSubmitting}
          />
        ) : (
          <TypedTurn
            {...named}
            role={speaker}
            fieldRef={field}
            text={text}
            brokenOff={turn.brokenOff}
            onChange={(typed) => {
              // A change that fits clears the reason for breaking off; one that had to be cut sets
              // "tooLong". One more letter in a full field leaves the text as it was and shows
              // that reason.
              const fitting = fitChange(text, typed, LONGEST_TURN);
              write(fitting, fitting === typed ? undefined : "tooLong");
            }}
            onSubmit={() => submit(text)}
            onSpeak={sourceLanguage.capabilities.transcription ? toSpeech : undefined}
          />
        )}
        {canRecord && (
          <View style={[styles.microphone, isLowScreen && styles.beside]}>
            <SimpleAudioRecorderButton
              speech={speech}
              inputRole={speaker}
              buttonStyle={styles.button}
            />
          </View>
        )}
      </View>
    </AppKeyboardAvoidingView>
  );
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
