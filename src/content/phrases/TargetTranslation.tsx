/*
 * Decides between two ways to present a translation: a verified variant is shown and played
 * directly, and without one the same props go to MachineTranslation. Whether playback may start by
 * itself is worked out once, before that choice, so both ways follow the same rule. In the
 * verified case the line and its button share one player through the ref that the parent supplies.
 */
import type { TranslationVariant } from "#/services/records";
import { AppRater } from "#/services/storeReview";
import { selectAccessibilityScreenReaderEnabled } from "#/state/accessibilitySection";
import { selectAutoplayPhrases, selectTargetLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { TranslationButton } from "../sounds/TranslationButton";
import { MachineTranslation } from "./MachineTranslation";
import { PlayDisc, StopDisc } from "./playDiscs";
import type { TargetTranslationProps } from "./TargetTranslationProps";
import { TranslationLine, TranslationText } from "./TranslationLine";

/** A phrase's translation, for the patient to read and hear. */
export function TargetTranslation(props: TargetTranslationProps) {
  const { targetVariant, stopAutoplay = false } = props;
  const isAutoplayOn = useAppSelector(selectAutoplayPhrases);
  const isScreenReaderOn = useAppSelector(selectAccessibilityScreenReaderEnabled);
  // A screen reader turns autoplay off whatever the setting says, as the recording would sound
  // over its speech.
  const mayAutoplay = isAutoplayOn && !stopAutoplay && !isScreenReaderOn;
  return targetVariant ? (
    <VerifiedTranslation {...props} targetVariant={targetVariant} mayAutoplay={mayAutoplay} />
  ) : (
    <MachineTranslation {...props} mayAutoplay={mayAutoplay} />
  );
}

/**
 * The callbacks stay together in events, while the other props are taken out by name. Text shown,
 * spoken and reported all come from targetVariant.
 */
function VerifiedTranslation({
  phraseId,
  targetVariant,
  sourceVariant,
  sensitiveWarning,
  mayAutoplay,
  colors,
  player,
  ...events
}: TargetTranslationProps & { targetVariant: TranslationVariant; mayAutoplay: boolean }) {
  // Undefined while no target language is selected.
  const targetLocale = useAppSelector(selectTargetLanguage)?.languageCode;
  return (
    <TranslationLine onPress={() => player.current?.playOrStop()}>
      <TranslationText color={colors.text}>{targetVariant.text}</TranslationText>
      <TranslationButton
        ref={player}
        labelId={phraseId}
        translationVariant={targetVariant}
        targetLocale={targetLocale}
        sensitiveWarning={sensitiveWarning}
        playOnMount={mayAutoplay}
        playIcon={PlayDisc}
        stopIcon={StopDisc}
        iconSize={36}
        onTranslationPlayed={() =>
          events.onTranslationUsed({
            phraseId,
            sourceText: sourceVariant?.text ?? "",
            targetText: targetVariant.text,
            translationMethod: "verified",
          })
        }
        onPlayStop={() => events.onPhraseStopPlaying?.(phraseId)}
        onPlaybackFinished={() => AppRater.scheduleAutomaticPrompt()}
      />
    </TranslationLine>
  );
}
