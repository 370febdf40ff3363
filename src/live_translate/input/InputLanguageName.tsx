/*
 * Looks up the display names of a language, in its dialect if one is given, and shows the name and
 * the native name as a box title.
 */
import { getLanguageDisplayNames } from "#/languages/getLanguageDisplayNames";
import type { Culture, Language } from "#/services/records";
import { BoxTitle } from "../box/BoxTitle";

interface InputLanguageNameProps {
  language: Language;
  dialectCultureCode?: Culture;
  color: string;
}

/** The language of the text below. */
export function InputLanguageName({ language, dialectCultureCode, color }: InputLanguageNameProps) {
  const { name, nativeName } = getLanguageDisplayNames(language, dialectCultureCode, true);
  return <BoxTitle languageName={name} nativeLanguageName={nativeName} color={color} />;
}
