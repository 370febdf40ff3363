import Info from "lucide-react-native/icons/info";
import RotateCcw from "lucide-react-native/icons/rotate-ccw";
import { useEffect, useEffectEvent, useImperativeHandle, useRef } from "react";
import { Pressable, StyleSheet } from "react-native";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import type { TranslationPlayer } from "#/design/overlays/shownTranslation";
import { WarningDiamond } from "#/design/icons/WarningDiamond";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { TextPlayButton } from "#/live_translate/look/TextPlayButton";
import type { TextPlayer } from "#/live_translate/speech/GeneratedAudioPlayer";
import { useGeneratedSpeech } from "#/live_translate/speech/useGeneratedSpeech";
import { useMachineTranslation } from "#/live_translate/translation/useMachineTranslation";
import { useIsInFront } from "#/routes/useIsInFront";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { selectTargetLanguage, selectUserLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { explainLowAccuracy, explainNotVerified } from "./explanations";
import type { TargetTranslationProps } from "./TargetTranslationProps";
import { TranslationLine, TranslationText } from "./TranslationLine";

type MaybePlayer = TranslationPlayer | null;

/** Replaces a missing verified translation: marked as a machine's and spoken by one, or withheld. */
export function MachineTranslation({
  phraseId,
  sourceVariant,
  mayAutoplay,
  colors,
  player,
  onTranslationUsed,
  onMachineTranslatedTextChange,
}: TargetTranslationProps & { mayAutoplay: boolean }) {
  const machine = useMachineTranslation(undefined, sourceVariant);
  const text = machine.machineTranslatedText;
  const isBlocked = machine.translationBlockedDueToLowAccuracy;
  const error = machine.machineTranslationError;
  const speech = useMachineSpeech(phraseId, text, () =>
    onTranslationUsed({
      phraseId,
      sourceText: sourceVariant?.text ?? "",
      targetText: text ?? "",
      translationMethod: "machine",
    }),
  );
  const labels = {
    notVerified: useAppText("phrase_notVerifiedTitle"),
    lowAccuracy: useAppText("liveTranslate_lowAccuracyTranslationWarning"),
    tryAgain: useAppText("tryAgain"),
  };

  useImperativeHandle<MaybePlayer, MaybePlayer>(player, () => speech ?? null);
  useEffect(() => onMachineTranslatedTextChange?.(text), [text, onMachineTranslatedTextChange]);

  const isInFront = useIsInFront();
  const autoplayed = useRef<string>(undefined);
  const autoplay = useEffectEvent(() => {
    // A late translation isn't played once its screen was left: it would stop another voice.
    if (!speech || autoplayed.current === text || !isInFront()) return;
    autoplayed.current = text;
    speech.playOrStop();
  });
  const canPlay = !!speech;
  useEffect(() => {
    if (mayAutoplay && canPlay) autoplay();
  }, [mayAutoplay, canPlay, text]);

  const mark = (label: string, onPress?: () => void, isAlert = false) => {
    const Glyph = isBlocked ? Info : WarningDiamond;
    return (
      <PressableIcon
        iconWidth={22}
        pressAreaAlignment={PressAreaAlignment.Left}
        accessibilityLabel={label}
        onPress={onPress}
        style={styles.mark}
      >
        <Glyph width={22} height={22} color={isAlert ? colors.alert : undefined} />
      </PressableIcon>
    );
  };
  return (
    <>
      <TranslationLine onPress={speech?.playOrStop}>
        {error ? mark(labels.notVerified, undefined, true) : null}
        {isBlocked ? mark(labels.lowAccuracy, explainLowAccuracy, true) : null}
        {text ? mark(labels.notVerified, explainNotVerified) : null}
        {machine.isMachineTranslating ? (
          <ActivityIndicator size="small" color={colors.icon} style={styles.waiting} />
        ) : text ? (
          <TranslationText color={colors.text} isAnnounced={!mayAutoplay}>
            {text}
          </TranslationText>
        ) : (
          <TranslationText color={colors.alert} isForPatient={false}>
            {isBlocked ? labels.lowAccuracy : (error ?? "")}
          </TranslationText>
        )}
        {speech ? (
          <TextPlayButton
            player={speech}
            colors={{ iconColor: colors.icon, pressedIconColor: colors.pressedIcon }}
          />
        ) : null}
      </TranslationLine>
      {error ? (
        <Pressable role="button" onPress={machine.updateMachineTranslation} style={styles.retry}>
          <RotateCcw width={18} height={18} color={colors.icon} />
          <AppTextBoldSecondary style={[styles.retryText, { color: colors.icon }]}>
            {labels.tryAgain}
          </AppTextBoldSecondary>
        </Pressable>
      ) : null}
    </>
  );
}

/** The machine's voice for one phrase. Only dialects that it speaks can be played. */
function useMachineSpeech(
  phraseId: number,
  text: string | undefined,
  onHeard: () => void,
): TextPlayer | undefined {
  const getPlayer = useGeneratedSpeech();
  const userLanguage = useAppSelector(selectUserLanguage);
  const targetLanguage = useAppSelector(selectTargetLanguage);
  const cultureCode = targetLanguage?.dialects.find(
    ({ isDefault, hasMachineVoiceSupport }) => isDefault && hasMachineVoiceSupport,
  )?.cultureCode;
  if (!targetLanguage?.capabilities.machineVoice || !cultureCode || !text) return undefined;
  return getPlayer({
    playbackId: `phrase-${phraseId}`,
    text,
    cultureCode,
    onPlaybackStart: () => {
      amplitudeLogger.logLiveTranslateSoundPlayed({
        sourceCultureCode: userLanguage?.languageCode ?? "no-language-code",
        targetCultureCode: targetLanguage.languageCode,
        playedSourceLanguage: false,
        verifiedPhraseLabelId: phraseId,
        source: "phrase",
      });
      onHeard();
    },
  });
}

const styles = StyleSheet.create({
  /** Its touch area reaches under the text beside it. */
  mark: { marginRight: (22 - MIN_PRESSABLE_SIZE) / 2 },
  waiting: { flex: 1, alignItems: "flex-start" },
  retry: {
    flexDirection: "row",
    alignItems: "center",
    gap: 8,
    minHeight: MIN_PRESSABLE_SIZE,
    marginHorizontal: designSystemSizes.layout.gutter,
    alignSelf: "flex-start",
  },
  retryText: { textDecorationLine: "underline" },
});
