/*
 * Runs the dictation page: it holds the text, feeds it from speech or typing, and offers contrast,
 * microphone and text size. Finished speech is appended to the text state, while words still being
 * recognized are only joined on for display. Speech and typing take turns, as the field is locked
 * while listening. Both write through one function, which also sets or clears the notice about a
 * break-off. Colours and size live in the store and so outlast the page; the text doesn't.
 */
import Contrast from "lucide-react-native/icons/contrast";
import ALargeSmall from "lucide-react-native/icons/a-large-small";
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { RoundButton } from "#/design/buttons/RoundButton";
import type { Icon } from "#/design/icons/Icon";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { SubScreenHeaderText } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, MIN_PRESSABLE_SIZE, pageColumn } from "#/design/tokens/sizes";
import { isWebBuild } from "#/platform/target";
import type { Culture, Language } from "#/services/records";
import { amplitudeLogger, AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogger";
import { roundToDecimal } from "#/state/roundToDecimal";
import {
  cycleDictationColorMode,
  selectDictationColorMode,
  selectDictationTextScaleMultiplier,
  setDictationTextScaleMultiplier,
} from "#/state/settingsSection";
import { DEFAULT_LIVE_TRANSLATE_ROLE } from "#/state/LiveTranslateRole";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { BreakOffLine } from "../input/BreakOffLine";
import { fitChange } from "../input/fitChange";
import { LONGEST_DICTATION } from "../input/turnLength";
import { selectIsAllowedToUseLiveTranslate } from "../liveTranslateSection";
import { requestMicrophonePermission } from "../microphone/microphonePermission";
import { RecordAudioPermissionState } from "../microphone/RecordAudioPermissionState";
import { SimpleAudioRecorderButton } from "../microphone/SimpleAudioRecorderButton";
import type { BreakOff } from "../microphone/SpeechInput";
import { useSpeechInput } from "../microphone/useSpeechInput";
import { dictationColors } from "./dictationColors";
import { DictationBox } from "./DictationBox";
import { TextScalePopover } from "./TextScalePopover";

const grantMicrophone = async () =>
  (await requestMicrophonePermission()) === RecordAudioPermissionState.Granted;

/**
 * Four minutes.
 */
const LONGEST_DICTATION_MS = 240_000;
/**
 * At exactly this height a notice still takes the place of the title.
 */
const LEAST_HEIGHT_FOR_ALL = 700;

/** Joins two texts by exactly one space. */
function join(first: string, second: string): string {
  // With one side empty the other is returned as it is, so the first words get no space before
  // them.
  if (second === "" || first === "") return first || second;
  // Only the end of the first text is looked at: "a" and "b" give "a b", and so do "a " and "b". A
  // space at the start of the second text would be kept.
  return `${first}${first.endsWith(" ") ? "" : " "}${second}`;
}

interface DictationContentProps {
  sourceLanguage: Language;
  dialectCultureCode: Culture;
}

export function DictationContent({ sourceLanguage, dialectCultureCode }: DictationContentProps) {
  const dispatch = useAppDispatch();
  const { bottom } = useSafeAreaInsets();
  const { isLowScreen, height } = useMediaQueries();
  const isAllowed = useAppSelector(selectIsAllowedToUseLiveTranslate);
  const colors = dictationColors[useAppSelector(selectDictationColorMode)];
  // A missing or zero setting counts as normal size; a scale of 0 would make the text vanish.
  const scale = useAppSelector(selectDictationTextScaleMultiplier) || 1;
  const title = useAppText("dictation_title");
  const scaleTitle = useAppText("settings_textScale", { useDefaultLanguageFallback: false });
  const contrastLabel = useAppText("dictation_changeContrast");
  const [text, setText] = useState("");
  const [brokenOff, setBrokenOff] = useState<BreakOff>();
  // Text and notice change together, so a notice never outlives the text it was about. Calling
  // this without a reason clears it.
  const change = (changed: string, why?: BreakOff) => {
    setText(changed);
    setBrokenOff(why);
  };
  const [isTyping, setIsTyping] = useState(false);
  const [isScaleOpen, setIsScaleOpen] = useState(false);
  const canTranscribe = sourceLanguage.capabilities.transcription;
  // Counts as if one more character had already been joined on: "Hello" uses up 7, namely its five
  // letters, the joining space and that character. Heard text of this length therefore fits behind
  // the present text. At 0 or below, recording isn't possible.
  const room = LONGEST_DICTATION - join(text, " ").length;
  const speech = useSpeechInput({
    dialectCultureCode,
    canRecord: isAllowed && canTranscribe && room > 0,
    longestMs: LONGEST_DICTATION_MS,
    longestText: room,
    onRequestPermissions: grantMicrophone,
    onTextTranscribed: (heard, kind) => {
      // What was heard before a break-off is kept as well; the kind then becomes the notice. The
      // words are added to the text from before the recording, which the user couldn't edit in the
      // meantime because the field is locked.
      change(join(text, heard), kind === "completed" ? undefined : kind);
      if (kind === "completed")
        void amplitudeLogger.log(AmplitudeLogTypes.DICTATION_SPEECH_TRANSCRIBED, {
          sourceCultureCode: dialectCultureCode,
        });
    },
  });
  const isRecording = speech.phase === "recording";
  // Stopping still counts as listening, because the last words may yet arrive. Unlocking the field
  // earlier would let typing and speech change the text at the same time.
  const isListening = isRecording || speech.phase === "stopping";
  // The notice is held back during a new recording, not deleted. It shows again if that recording
  // ends without adding text.
  const notice = isListening ? undefined : brokenOff;
  // On a small screen the notice replaces the title, so that the text keeps its room.
  const hasTitle = !notice || height > LEAST_HEIGHT_FOR_ALL;
  // For display only: the words in speech.text aren't part of the text state until
  // onTextTranscribed brings them. The cut keeps the counter from passing its limit.
  const shown = join(text, speech.text).slice(0, LONGEST_DICTATION);

  return (
    <AppKeyboardAvoidingView>
      <View
        style={[
          styles.page,
          isLowScreen && styles.sideBySide,
          { paddingBottom: Math.max(bottom, 20) },
        ]}
      >
        <View style={styles.writing}>
          {hasTitle && <SubScreenHeaderText big>{title}</SubScreenHeaderText>}
          <DictationBox
            language={sourceLanguage}
            dialectCultureCode={dialectCultureCode}
            colors={colors}
            scale={scale}
            text={shown}
            isRecording={isRecording}
            isListening={isListening}
            isEditable={isAllowed && !isListening}
            onChange={(typed) => {
              // Compares with the text state, which doesn't hold unfinished speech; that is enough
              // because the field can't be edited while listening. If the result differs from what
              // was typed, something didn't fit and the notice says so. A change that fits clears
              // any earlier notice.
              const fitting = fitChange(text, typed, LONGEST_DICTATION);
              change(fitting, fitting === typed ? undefined : "tooLong");
            }}
            onTyping={setIsTyping}
          />
          {notice && <BreakOffLine why={notice} color={atomColors.N90EerieBlack} />}
        </View>
        {(isWebBuild || !isTyping) && (
          <View style={[styles.buttons, isLowScreen && styles.column]}>
            <SideButton
              icon={Contrast}
              label={contrastLabel}
              isShown={isAllowed}
              onPress={() => dispatch(cycleDictationColorMode())}
            />
            <SimpleAudioRecorderButton
              speech={speech}
              isDisabled={!canTranscribe}
              inputRole={DEFAULT_LIVE_TRANSLATE_ROLE}
              buttonStyle={styles.microphone}
            />
            <SideButton
              icon={ALargeSmall}
              label={scaleTitle}
              isShown={isAllowed && !isRecording}
              onPress={() => setIsScaleOpen(true)}
            />
          </View>
        )}
      </View>
      {isScaleOpen && (
        <TextScalePopover
          title={scaleTitle}
          currentValue={scale}
          onClose={() => setIsScaleOpen(false)}
          onValueChange={(value) =>
            dispatch(setDictationTextScaleMultiplier(roundToDecimal(value, 1)))
          }
        />
      )}
    </AppKeyboardAvoidingView>
  );
}

interface SideButtonProps {
  icon: Icon;
  label: string;
  /** An empty space replaces a hidden button, so that the microphone stays in the middle. */
  isShown: boolean;
  onPress: () => void;
}

/**
 * The button and the empty space share one style for their size, so hiding one doesn't shift the
 * row.
 */
function SideButton({ icon, label, isShown, onPress }: SideButtonProps) {
  if (!isShown) return <View style={styles.side} />;
  return (
    <RoundButton
      icon={icon}
      iconSize={20}
      iconColor={atomColors.T80LMRTealDark}
      accessibilityLabel={label}
      pressableStyle={[styles.side, styles.mint]}
      onPress={onPress}
    />
  );
}

/**
 * On a low screen the page becomes a row and the buttons a column beside the text, which leaves
 * the text the full height.
 */
const styles = StyleSheet.create({
  page: {
    ...pageColumn,
    flex: 1,
    gap: 16,
    paddingHorizontal: designSystemSizes.layout.gutter,
    backgroundColor: atomColors.N10White,
  },
  sideBySide: { flexDirection: "row" },
  writing: { flex: 1, gap: 16 },
  buttons: {
    minHeight: 110,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 40,
  },
  column: { flexDirection: "column", gap: 20 },
  side: { width: MIN_PRESSABLE_SIZE, height: MIN_PRESSABLE_SIZE },
  mint: { backgroundColor: atomColors.T10MintCream },
  microphone: { width: 70, height: 70 },
});
