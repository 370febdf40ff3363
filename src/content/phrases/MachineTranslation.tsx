import Info from "lucide-react-native/icons/info";
import RotateCcw from "lucide-react-native/icons/rotate-ccw";
import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from "react";
import { Pressable, StyleSheet } from "react-native";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { watchDoublePresses } from "#/design/buttons/doublePress";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { WarningDiamond } from "#/design/icons/WarningDiamond";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { LiveTranslatePlayButton } from "#/live_translate/look/LiveTranslatePlayButton";
import { useStreamingGeneratedAudioPlayback } from "#/live_translate/speech/useStreamingGeneratedAudioPlayback";
import { useMachineTranslation } from "#/live_translate/translation/useMachineTranslation";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { useIsInFront } from "#/routes/useIsInFront";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { selectTargetLanguage, selectUserLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { explainLowAccuracy, explainNotVerified } from "./explanations";
import type { TargetTranslationProps } from "./TargetTranslation";
import { TranslationLine, TranslationText } from "./TranslationLine";

/** Stands in where nobody verified a translation: marked as such, spoken by a machine, or withheld. */
export function MachineTranslation({
  phraseId,
  sourceVariant,
  mayAutoplay,
  colors,
  audioControlRef,
  ...events
}: TargetTranslationProps & { mayAutoplay: boolean }) {
  const machine = useMachineTranslation(undefined, sourceVariant);
  const text = machine.machineTranslatedText;
  const isBlocked = machine.translationBlockedDueToLowAccuracy;
  const error = machine.machineTranslationError;
  const speech = useMachineSpeech(phraseId, text, () =>
    events.onTranslationUsed({
      phraseId,
      sourceText: sourceVariant?.text ?? "",
      targetText: text ?? "",
      translationMethod: "machine",
    }),
  );
  const { canPlay, status, stop } = speech;
  const [isDoublePress] = useState(watchDoublePresses);
  const playOrStop = () => {
    if (!isDoublePress()) speech.playOrStop();
  };
  const isLoading = status === "generatingAudio";
  const isPlaying = status === "playingAudio";
  const labels = {
    notVerified: useAppText("phrase_notVerifiedTitle"),
    lowAccuracy: useAppText("liveTranslate_lowAccuracyTranslationWarning"),
    tryAgain: useAppText("tryAgain"),
  };

  useImperativeHandle(audioControlRef, () => ({ playOrStop, stop, canPlay, isLoading, isPlaying }));
  const { onMachineTranslatedTextChange, onPlaybackStateChange } = events;
  const { onPlaybackAvailabilityChange, onPlaybackLoadingChange } = events;
  useEffect(() => onMachineTranslatedTextChange?.(text), [text, onMachineTranslatedTextChange]);
  useEffect(() => onPlaybackAvailabilityChange?.(canPlay), [canPlay, onPlaybackAvailabilityChange]);
  useEffect(() => onPlaybackLoadingChange?.(isLoading), [isLoading, onPlaybackLoadingChange]);
  useEffect(() => onPlaybackStateChange?.(isPlaying), [isPlaying, onPlaybackStateChange]);

  const isInFront = useIsInFront();
  const autoplayed = useRef<string>(undefined);
  const autoplay = useEffectEvent(() => {
    // A translation that comes after its screen was left silences nobody who speaks now.
    if (!canPlay || autoplayed.current === text || !isInFront()) return;
    autoplayed.current = text;
    speech.playOrStop();
  });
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
      <TranslationLine onPress={canPlay ? playOrStop : undefined}>
        {error ? mark(labels.notVerified, undefined, true) : null}
        {isBlocked ? mark(labels.lowAccuracy, explainLowAccuracy, true) : null}
        {text ? mark(labels.notVerified, explainNotVerified) : null}
        {machine.isMachineTranslating ? (
          <ActivityIndicator size="small" color={colors.icon} style={styles.waiting} />
        ) : text ? (
          <TranslationText color={colors.text}>{text}</TranslationText>
        ) : (
          <TranslationText color={colors.alert} isForPatient={false}>
            {isBlocked ? labels.lowAccuracy : (error ?? "")}
          </TranslationText>
        )}
        {canPlay ? (
          <LiveTranslatePlayButton
            status={status}
            onPress={playOrStop}
            colors={{ iconColor: colors.icon, pressedIconColor: colors.pressedIcon }}
            pressAreaAlignment={PressAreaAlignment.Right}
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
function useMachineSpeech(phraseId: number, text: string | undefined, onHeard: () => void) {
  const { activePlaybackId, status, toggle, stop } = useStreamingGeneratedAudioPlayback();
  const userLanguage = useAppSelector(selectUserLanguage);
  const targetLanguage = useAppSelector(selectTargetLanguage);
  const organizationId = useAppSelector(selectCurrentOrganization)?.id;
  const cultureCode = targetLanguage?.dialects.find(
    ({ isDefault, hasMachineVoiceSupport }) => isDefault && hasMachineVoiceSupport,
  )?.cultureCode;
  const canPlay = !!targetLanguage?.capabilities.machineVoice && !!cultureCode && !!text;
  const playbackId = `phrase-${phraseId}`;
  const ownStatus = activePlaybackId === playbackId ? status : "idle";

  const playOrStop = () => {
    if (!canPlay) return;
    void toggle({
      playbackId,
      requestKey: `${organizationId ?? "none"}:${cultureCode}:${text}`,
      text,
      cultureCode,
      organizationId,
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
  };
  return { canPlay, status: ownStatus, playOrStop, stop: () => void stop() };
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
