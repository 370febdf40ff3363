import { StyleSheet } from "react-native";
import type { RootState } from "#/state/RootState";
import { AppTextSecondary } from "#/design/text/AppText";
import { theme } from "#/design/tokens/theme";
import { baseLanguage } from "#/texts/baseLanguage";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { DEFAULT_LOCALE } from "#/texts/appText";
import { selectLanguages } from "#/texts/languagesSection";
import { useOwnText } from "#/texts/ownTexts";
import type { BubbleContents } from "./bubbleContents";

/** Why a sentence has no translation. */
export function UntranslatedNotice({
  language,
  lacks,
}: NonNullable<BubbleContents["untranslated"]>) {
  const text = useOfflineText();
  const unfinished = useOwnText(lacks === "end" ? "brokenOff" : "notTranslated");
  const name = useAppSelector((state) => languageName(state, language));
  return (
    <AppTextSecondary fontSizeMultiplier={0.9} style={styles.notice}>
      {lacks
        ? unfinished
        : name
          ? text("linguisticLab_speechLanguageNotSelected", { language: name })
          : text("linguisticLab_speechLanguageUncertain")}
    </AppTextSecondary>
  );
}

/** In the app's language, else in English, else the code alone. */
function languageName(state: RootState, code: string | undefined): string | undefined {
  if (!code) return undefined;
  const lists = selectLanguages(state);
  const isIt = (other: string | undefined) => !!other && baseLanguage(other) === baseLanguage(code);
  const found = [lists[selectUserLocale(state) ?? DEFAULT_LOCALE], lists[DEFAULT_LOCALE]]
    .flatMap((languages) => languages ?? [])
    .find(
      ({ languageCode, machineTranslationLanguageCode }) =>
        isIt(languageCode) || isIt(machineTranslationLanguageCode),
    );
  return found?.name ?? code;
}

const styles = StyleSheet.create({ notice: { color: theme.text.pale, marginTop: 6 } });
