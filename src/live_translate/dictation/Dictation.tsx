/*
 * Picks the language and dialect for dictation from the settings and hands them to
 * DictationContent; without a language it shows nothing.
 */
import {
  selectActiveSourceLiveTranslateDialect,
  selectLiveTranslateSourceLanguage,
  selectUserLanguage,
} from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { DictationContent } from "./DictationContent";

/** Shows the user's speech as text, in a size that they can set. */
export function Dictation() {
  const ownLanguage = useAppSelector(selectUserLanguage);
  const language = useAppSelector(selectLiveTranslateSourceLanguage) ?? ownLanguage;
  const activeDialect = useAppSelector(selectActiveSourceLiveTranslateDialect);
  if (!language) return null;
  // An active dialect that this language doesn't have gives way to its first one, and a language
  // without dialects uses its own code.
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
