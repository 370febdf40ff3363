import {
  selectActiveSourceLiveTranslateDialect,
  selectLiveTranslateSourceLanguage,
  selectUserLanguage,
} from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { DictationContent } from "./DictationContent";

/** Writes down what somebody says, in letters as large as the reader needs. */
export function Dictation() {
  const ownLanguage = useAppSelector(selectUserLanguage);
  const language = useAppSelector(selectLiveTranslateSourceLanguage) ?? ownLanguage;
  const activeDialect = useAppSelector(selectActiveSourceLiveTranslateDialect);
  if (!language) return null;
  const dialect =
    language.dialects.find(({ cultureCode }) => cultureCode === activeDialect) ??
    language.dialects[0];
  return (
    <DictationContent
      sourceLanguage={language}
      dialectCultureCode={dialect?.cultureCode ?? language.languageCode}
    />
  );
}
