/*
 * Renders one answer card: the left half holds the answer in the patient's language, the right
 * half the user's wording with its play button. The left text is the verified translation if there
 * is one, and otherwise whatever state the machine translation is in, which Reply requests and
 * PatientSide turns into a single view. A press on the card reaches the inner TranslationButton
 * through the player ref, so both control the same playback. Its playback events then go out
 * through the callbacks in the props, together with the patient's text as Reply holds it at that
 * moment.
 */
import Info from "lucide-react-native/icons/info";
import RotateCcw from "lucide-react-native/icons/rotate-ccw";
import { useRef } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import type { Icon } from "#/design/icons/Icon";
import { WarningDiamond } from "#/design/icons/WarningDiamond";
import type { TranslationPlayer } from "#/design/overlays/shownTranslation";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import type { ColorThemeType } from "#/design/themes/colorThemes";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { atomColors } from "#/design/tokens/atomColors";
import { useMachineTranslation } from "#/live_translate/translation/useMachineTranslation";
import type { PhraseTranslation } from "#/services/records";
import { AppRater } from "#/services/storeReview";
import { selectTargetLocale, selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { TranslationButton } from "../sounds/TranslationButton";
import { explainLowAccuracy, explainNotVerified } from "./explanations";
import type { TranslationUse } from "./translationUse";

export interface ReplyProps {
  /** In the user's language: this is what is said aloud. */
  localizedPhrase: PhraseTranslation;
  /** In the patient's language, for the patient to read. */
  targetPhrase?: PhraseTranslation;
  specificColorTheme?: `${ColorThemeType}`;
  /**
   * Gets the id of localizedPhrase, not that of targetPhrase.
   */
  onReplyStopPlaying: (replyId: number) => void;
  /**
   * Not called if the reply is played while there is no text for the patient.
   */
  onTranslationUsed: (use: TranslationUse) => void;
}

/** An answer for the patient to choose: theirs to read on the left, and on the right what the staff then hear. */
export function Reply(props: ReplyProps) {
  const { localizedPhrase, targetPhrase, specificColorTheme } = props;
  const { id, variants, sensitive } = localizedPhrase;
  // Only the first variant is shown and spoken. With an empty list this is undefined and no card
  // is rendered.
  const ownVariant = variants[0];
  // The neutral wording wins, wherever it stands in the list. Without one the first variant is
  // taken, so Masculine, Feminine gives Masculine.
  const verified =
    targetPhrase?.variants.find(({ type }) => type === "Neutral") ?? targetPhrase?.variants[0];
  // Must stay above the early return, since hooks have to run in the same order on every render.
  // Either variant may therefore still be undefined here.
  const machine = useMachineTranslation(verified, ownVariant);
  const userLocale = useAppSelector(selectUserLocale);
  const colorTheme = useColorTheme(specificColorTheme);
  // Large texts get a line for each language.
  const halfWidth = { minWidth: 8 * useScaledFontSize().fontSize };
  // Filled by TranslationButton once it is mounted and null before that, hence the optional call
  // on press.
  const player = useRef<TranslationPlayer>(null);
  // Without a wording to say, or without a translation to show or expect, there is nothing for the
  // patient to choose.
  if (!ownVariant || (!verified && !machine.willMachineTranslate)) return null;

  // An empty verified text also gives way to the machine's, which matches the truthiness check in
  // PatientSide.
  const patientText = verified?.text || machine.machineTranslatedText;
  return (
    // For fingers only: screen readers and keyboards have the buttons inside.
    <Pressable
      accessible={false}
      role="group"
      aria-label={ownVariant.text}
      focusable={false}
      tabIndex={-1}
      onPress={() => player.current?.playOrStop()}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <View style={[styles.half, halfWidth]}>
        <PatientSide verifiedText={verified?.text} machine={machine} />
      </View>
      <View style={[styles.half, styles.end, halfWidth]}>
        <AppTextBoldSecondary selectable={false} style={styles.ownText}>
          {ownVariant.text}
        </AppTextBoldSecondary>
        <TranslationButton
          ref={player}
          labelId={id}
          translationVariant={ownVariant}
          targetLocale={userLocale}
          sensitiveWarning={sensitive}
          isReply
          colorTheme={colorTheme}
          onTranslationPlayed={() => {
            // The reply can be played while its translation is still running or has failed, but
            // then there is no source text to report. The patient's text is the source here and
            // the user's the target, as the patient is the one answering.
            if (patientText)
              props.onTranslationUsed({
                phraseId: id,
                sourceText: patientText,
                targetText: ownVariant.text,
                translationMethod: targetPhrase ? "verified" : "machine",
              });
          }}
          onPlayStop={() => props.onReplyStopPlaying(id)}
          onPlaybackFinished={() => {
            // Waits for the end of playback, and leaves out replies that have no phrase in the
            // patient's language.
            if (targetPhrase) AppRater.scheduleAutomaticPrompt();
          }}
        />
      </View>
    </Pressable>
  );
}

interface PatientSideProps {
  verifiedText?: string;
  /**
   * Handed down instead of requested again, so that the text on the left is the one Reply reports.
   */
  machine: ReturnType<typeof useMachineTranslation>;
}

/**
 * The first check that holds decides what is shown, so their order matters: verified text,
 * progress, withheld result, error, and last the machine's text.
 */
function PatientSide({ verifiedText, machine }: PatientSideProps) {
  const culture = useAppSelector(selectTargetLocale);
  const tryAgain = useAppText("tryAgain");
  const withheld = useAppText("liveTranslate_lowAccuracyTranslationWarning");
  const notVerified = useAppText("phrase_notVerifiedTitle");
  const { machineTranslatedText, machineTranslationError, isMachineTranslating } = machine;
  const isWithheld = machine.translationBlockedDueToLowAccuracy;

  // Called as a function, not rendered as a component: a component defined in here would be a new
  // type on each render and be mounted anew. The glyph has no text, so the label is what screen
  // readers get.
  const sign = (Glyph: Icon, label: string, onPress: () => void) => (
    <PressableIcon
      iconWidth={20}
      pressAreaAlignment={PressAreaAlignment.Left}
      accessibilityLabel={label}
      onPress={onPress}
    >
      <Glyph width={20} height={20} color={atomColors.Y100GoldenBrown} />
    </PressableIcon>
  );
  if (verifiedText) return <PatientText language={culture}>{verifiedText}</PatientText>;
  // Comes before the error, so that a retry shows progress even if the previous error is still
  // set.
  if (isMachineTranslating) return <ActivityIndicator size="small" />;
  // Comes before the text, so that a blocked translation stays hidden even if the hook still holds
  // it.
  if (isWithheld)
    return (
      <>
        {sign(Info, withheld, explainLowAccuracy)}
        <PatientText isAlert>{withheld}</PatientText>
      </>
    );
  // The sign is the retry button here, while the other signs open an explanation.
  if (machineTranslationError)
    return (
      <>
        {sign(RotateCcw, tryAgain, machine.updateMachineTranslation)}
        <PatientText isAlert>{machineTranslationError}</PatientText>
      </>
    );
  if (!machineTranslatedText) return null;
  return (
    <>
      {sign(WarningDiamond, notVerified, explainNotVerified)}
      <PatientText language={culture}>{machineTranslatedText}</PatientText>
    </>
  );
}

/**
 * Language is passed for text in the patient's language only. The app's own messages go without it
 * and are marked with isAlert instead.
 */
const PatientText = (props: { children: string; language?: string; isAlert?: boolean }) => (
  <AppTextSecondary
    language={props.language}
    selectable={false}
    style={[styles.patientText, props.isAlert && styles.alert]}
  >
    {props.children}
  </AppTextSecondary>
);

/**
 * The card's flexWrap works with the minimum width of the halves: at a font size of 16 each needs
 * 8 * 16 = 128, so with less than 128 + 8 + 128 = 264 inside the padding the right half moves to a
 * second line.
 */
const styles = StyleSheet.create({
  card: {
    flexDirection: "row",
    flexWrap: "wrap",
    columnGap: 8,
    minHeight: 56,
    paddingHorizontal: 16,
    paddingVertical: 8,
    borderRadius: 12,
    backgroundColor: atomColors.N10White,
  },
  pressed: { backgroundColor: atomColors.N30Platinum },
  half: { flex: 1, flexDirection: "row", alignItems: "center", gap: 8 },
  end: { justifyContent: "flex-end", gap: 12 },
  patientText: { flexShrink: 1 },
  alert: { color: atomColors.R80LmrRedDark },
  ownText: { flexShrink: 1, textAlign: "right" },
});
