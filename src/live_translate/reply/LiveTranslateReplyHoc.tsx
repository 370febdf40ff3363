/*
 * Renders the microphone button that starts an answer to a phrase, and takes a press through to
 * the opened turn. The exported component decides from the store and the tutorial flag whether
 * there is a button at all. The inner one derives from the capabilities of both languages whether
 * a reply is possible, and that one value sets the colours, the icon and what a press does. A
 * press silences the voice first, then either explains the missing language support or asks for
 * the microphone and hands the current route to the new turn.
 */
import { useNavigation, useRoute } from "@react-navigation/native";
import Mic from "lucide-react-native/icons/mic";
import MicOff from "lucide-react-native/icons/mic-off";
import { Pressable, StyleSheet } from "react-native";
import { usePressOnce } from "#/design/buttons/usePressOnce";
import type { ColorThemeType } from "#/design/themes/colorThemes";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { showDialog } from "#/platform/dialog";
import { isWebBuild } from "#/platform/target";
import { voice } from "#/platform/voice/voice";
import type { AppNavigation, DoneTarget } from "#/routes/params";
import { AmplitudeLogTypes, amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { getCurrentRouteLogInfoWithParentTab } from "#/services/telemetry/currentRoute";
import { selectTargetLanguage, selectUserLanguage } from "#/state/settingsSection";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { textNow } from "#/texts/eventTexts";
import { selectShowLiveTranslateTab } from "../liveTranslateSection";
import { requestMicrophonePermission } from "../microphone/microphonePermission";
import { RecordAudioPermissionState } from "../microphone/RecordAudioPermissionState";
import { openTurn } from "../turns/openTurn";

interface LiveTranslateReplyProps {
  specificColorTheme?: `${ColorThemeType}`;
  isTutorial: boolean;
  /** The phrase that is answered. */
  logProps: { labelId: number };
}

/** Lets the patient answer a phrase in their own words. */
export function LiveTranslateReplyHoc(props: LiveTranslateReplyProps) {
  // The selector reduces three conditions to one boolean, so a changed language object alone
  // causes no new render here. A missing user or target language hides the button.
  const isOffered = useAppSelector(
    (state) =>
      selectShowLiveTranslateTab(state) &&
      !!selectUserLanguage(state) &&
      !!selectTargetLanguage(state),
  );
  return isOffered && !props.isTutorial ? <LiveTranslateReply {...props} /> : null;
}

function LiveTranslateReply({ specificColorTheme, logProps }: LiveTranslateReplyProps) {
  const userLanguage = useAppSelector(selectUserLanguage);
  const targetLanguage = useAppSelector(selectTargetLanguage);
  const { backgroundColor, pressedBackgroundColor } =
    useColorTheme(specificColorTheme).liveTranslateReply;
  // Each language is asked for a different capability. If the target language has transcription
  // but the user language lacks machine translation, the result is false: grey bar, crossed-out
  // microphone, and a dialog on press.
  const isPossible =
    !!userLanguage?.capabilities.machineTranslation && !!targetLanguage?.capabilities.transcription;
  const [normal, whilePressed] = isPossible
    ? [backgroundColor, pressedBackgroundColor]
    : [atomColors.N50Silver, atomColors.N40LightGray];
  // The button stays pressable when no reply is possible, because the press is what explains the
  // reason.
  const press = usePressOnce(useReply(logProps.labelId, isPossible));
  const Glyph = isPossible ? Mic : MicOff;
  return (
    <Pressable
      role="button"
      aria-label={useAppText("liveTranslate")}
      onPress={press}
      style={({ pressed }) => [styles.bar, { backgroundColor: pressed ? whilePressed : normal }]}
    >
      <Glyph width={20} height={20} color={atomColors.N10White} />
    </Pressable>
  );
}

function useReply(labelId: number, isPossible: boolean) {
  const navigation = useNavigation<AppNavigation>();
  const { name: doneRoute, params: doneRouteParams } = useRoute();
  const sourceLanguage = useAppSelector(selectUserLanguage)?.languageCode;
  const targetLanguage = useAppSelector(selectTargetLanguage)?.languageCode;

  return async () => {
    // Comes before the branch, so speech stops for a blocked reply too, and before the permission
    // request.
    voice.silence();
    const { parentTab } = getCurrentRouteLogInfoWithParentTab(navigation);
    const facts = {
      labelId,
      sourceLanguage,
      targetLanguage,
      location: doneRoute,
      tabName: parentTab,
    };
    // Ends before the permission request, so nobody is asked for a microphone that couldn't be
    // used.
    if (!isPossible) {
      void amplitudeLogger.log(AmplitudeLogTypes.LIVE_TRANSLATE_REPLY_BLOCKED, facts);
      showDialog({
        title: textNow("liveTranslate_missingLanguagePopupTitle"),
        message: textNow("liveTranslate_missingLanguagePopupBody"),
      });
      return;
    }
    const permission = await requestMicrophonePermission();
    // In the browser the answer can still be typed.
    if (permission !== RecordAudioPermissionState.Granted && !isWebBuild) return;
    // The permission request can take a while, and the user may have left this screen meanwhile.
    // Without this check a turn would open from a screen that is no longer in front.
    if (!navigation.isFocused()) return;
    void amplitudeLogger.log(AmplitudeLogTypes.LIVE_TRANSLATE_REPLY_PRESSED, facts);
    openTurn(
      navigation,
      { speaker: LiveTranslateRole.Responder, questionId: labelId },
      {
        inputMode: "speech",
        doneRoute: doneRoute as DoneTarget["doneRoute"],
        doneRouteParams,
        doneTab: parentTab,
      },
    );
  };
}

const styles = StyleSheet.create({
  bar: {
    minHeight: MIN_PRESSABLE_SIZE,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 12,
    ...atomShadows.two,
  },
});
