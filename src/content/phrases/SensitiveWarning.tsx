/*
 * Shows the question whether the patient has understood, its translation and a warning notice in
 * one block. The variant chosen for the patient's gender decides nearly everything: whether the
 * block appears without regard to the live translation setting, which colors it gets, and whether
 * TargetTranslation shows a verified text or has a machine translate it. Playback never starts by
 * itself here, as stopAutoplay is passed. The player ref is created here but filled and used
 * further down.
 */
import TriangleAlert from "lucide-react-native/icons/triangle-alert";
import { useRef } from "react";
import { StyleSheet, View } from "react-native";
import type { TranslationPlayer } from "#/design/overlays/shownTranslation";
import { AppTextPrimary } from "#/design/text/AppText";
import type { ColorThemeType } from "#/design/themes/colorThemes";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { designSystemSizes } from "#/design/tokens/sizes";
import { selectShowLiveTranslatePhrases } from "#/organization/useOrganizationSettings";
import type { PhraseTranslation, TargetGender, TranslationVariant } from "#/services/records";
import { selectTargetGender, selectTargetLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { getPhraseColors } from "./phraseColors";
import { phraseStyles } from "./phraseStyles";
import { TargetTranslation } from "./TargetTranslation";
import type { TranslationUse } from "./translationUse";

interface SensitiveWarningProps {
  /** The phrase that asks patients whether they understood, in the user's language and in theirs. */
  localizedPhrase: PhraseTranslation;
  /**
   * If it is missing or has no variants, the question is left to machine translation, provided
   * that the settings allow it.
   */
  targetPhrase?: PhraseTranslation;
  onTranslationUsed: (use: TranslationUse) => void;
  specificColorTheme?: `${ColorThemeType}`;
}

function chooseVariant(
  variants: readonly TranslationVariant[] | undefined,
  gender: TargetGender | undefined,
): TranslationVariant | undefined {
  // Neutral is treated like no preference, so nothing is searched for it and the first variant is
  // taken: Neutral with Feminine, Masculine gives Feminine. A gender that isn't in the list ends
  // at the first variant too.
  const gendered = gender === "Neutral" ? undefined : gender;
  return variants?.find(({ type }) => type === gendered) ?? variants?.[0];
}

/** Under a sensitive phrase: first make sure that the patient understands. */
export function SensitiveWarning(props: SensitiveWarningProps) {
  const { localizedPhrase, targetPhrase } = props;
  const player = useRef<TranslationPlayer>(null);
  const gender = useAppSelector(selectTargetGender);
  const targetVariant = chooseVariant(targetPhrase?.variants, gender);
  // A verified variant is enough by itself. The setting for the patient's language only counts
  // without one.
  const isShown = useAppSelector(
    (state) =>
      !!targetVariant || selectShowLiveTranslatePhrases(state, selectTargetLanguage(state)),
  );
  const theme = useColorTheme(props.specificColorTheme);
  const notice = useAppText("sensitiveWarningText");
  // Stands after the hooks, which have to run on hidden renders too.
  if (!isShown) return null;

  // The same condition picks these text colors and the background below. If they differed, light
  // text could land on a light background.
  const colors = getPhraseColors(theme, !!targetVariant);
  // Used in place of colors.background, which is dark or brightest, so that the block stands out
  // from a phrase in those colors.
  const { darkest, bright } = theme.content.backgroundColor;
  return (
    <View style={[styles.block, { backgroundColor: targetVariant ? darkest : bright }]}>
      <AppTextPrimary
        fontSizeMultiplier={1.1}
        selectable={false}
        style={[styles.text, { color: colors.paleText }]}
      >
        {localizedPhrase.variants[0]?.text}
      </AppTextPrimary>
      <TargetTranslation
        phraseId={localizedPhrase.id}
        targetVariant={targetVariant}
        sourceVariant={localizedPhrase.variants[0]}
        sensitiveWarning={localizedPhrase.sensitive}
        stopAutoplay
        colors={colors}
        player={player}
        onTranslationUsed={props.onTranslationUsed}
      />
      <View style={styles.notice}>
        <TriangleAlert width={18} height={18} color={colors.alert} />
        <AppTextPrimary
          fontSizeMultiplier={0.9}
          style={[phraseStyles.notice, styles.noticeText, { color: colors.paleText }]}
        >
          {notice}
        </AppTextPrimary>
      </View>
    </View>
  );
}

const { gutter } = designSystemSizes.layout;

const styles = StyleSheet.create({
  block: { paddingVertical: 12 },
  text: { paddingHorizontal: gutter },
  notice: { flexDirection: "row", gap: 8, paddingHorizontal: gutter, paddingTop: 8 },
  noticeText: { flex: 1 },
});
