/*
 * Turns raw detections into rows from which a language can be chosen. The detections are matched
 * with the spoken languages in the store and with the user's right to live translation, and the
 * matches are both announced and drawn with their confidence. Nothing is stored here: a press
 * hands the language to the parent through `onChoose`.
 */
import { useMemo } from "react";
import { StyleSheet, View } from "react-native";
import { selectTargetGender } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { Announced } from "#/design/announcements/Announced";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { LanguageRow } from "#/languages/LanguageRow";
import type { Language } from "#/services/records";
import { useAppText } from "#/texts/appText";
import { selectSpokenLanguages } from "#/texts/languagesSection";
import { selectIsAllowedToUseLiveTranslate } from "../liveTranslateSection";
import {
  type DetectedLanguage,
  getConfidencePillColors,
  matchDetectedLanguages,
} from "./detectionResult";

interface DetectedLanguagesProps {
  detected: DetectedLanguage[];
  onChoose: (language: Language) => void;
}

/** The detected languages, to choose from. */
export function DetectedLanguages({ detected, onChoose }: DetectedLanguagesProps) {
  const noResults = useAppText("detectLanguage_noResults");
  const targetGender = useAppSelector(selectTargetGender);
  // At a multiplier of 1.5 a language asks for 200 × 1.5 = 300 points, and the row wraps once the
  // pill and those no longer fit side by side.
  const { textScaleMultiplier } = useScaledFontSize();
  const mayUseLiveTranslate = useAppSelector(selectIsAllowedToUseLiveTranslate);
  const languages = useAppSelector(selectSpokenLanguages);
  // The empty list for missing languages is made inside the callback. As a dependency it would be
  // a new array on each render, and the matching would run every time.
  const matches = useMemo(
    () => matchDetectedLanguages(detected, languages ?? [], mayUseLiveTranslate),
    [detected, languages, mayUseLiveTranslate],
  );
  // Tests the matches and not `detected`, since a detected language may have no counterpart among
  // those on offer.
  if (matches.length === 0)
    return (
      <Announced text={noResults} isUrgent>
        <AppTextSecondary style={styles.none}>{noResults}</AppTextSecondary>
      </Announced>
    );
  // One text for the whole list, such as "Spanish, Catalan"; the confidence is left out of the
  // announcement.
  const names = matches.map(({ language }) => language.name).join(", ");
  return (
    <Announced text={names} isUrgent>
      <View role="list">
        {matches.map(({ language, confidence }) => (
          <View key={language.languageCode} style={styles.row}>
            <ConfidencePill confidence={confidence} />
            {/* In large text there is no room beside the pill, and the row wraps below it. */}
            <View style={[styles.language, { flexBasis: 200 * textScaleMultiplier }]}>
              <LanguageRow
                type="targetLanguage"
                language={language}
                isSelected={false}
                hideDownload
                targetGender={targetGender}
                onPress={onChoose}
              />
            </View>
          </View>
        ))}
      </View>
    </Announced>
  );
}

function ConfidencePill({ confidence }: { confidence: number }) {
  // Rounded before the colours are chosen, so that colour and number agree: 0.896 is shown as 90%
  // and also coloured as 90.
  const percentage = Math.round(confidence * 100);
  const { backgroundColor, color } = getConfidencePillColors(percentage);
  return (
    <View style={[styles.pill, { backgroundColor }]}>
      <AppTextBoldSecondary maxFontSizeMultiplier={1.4} style={{ color }}>
        {`${percentage}%`}
      </AppTextBoldSecondary>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", flexWrap: "wrap", alignItems: "center" },
  language: { flexGrow: 1, maxWidth: "100%" },
  pill: {
    minWidth: 56,
    alignItems: "center",
    paddingVertical: 4,
    paddingHorizontal: 8,
    borderRadius: 60,
  },
  none: { textAlign: "center", marginTop: 24 },
});
