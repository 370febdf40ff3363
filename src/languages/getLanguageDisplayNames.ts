import type { Culture, Language } from "#/services/records";

/** The names of a language, or of its chosen dialect where there is a choice and the dialect has names of its own. */
export function getLanguageDisplayNames(
  language: Language | undefined,
  dialectCultureCode?: Culture,
  useDialect = true,
): { name: string; nativeName: string } {
  if (!language) return { name: "", nativeName: "" };
  const { dialects } = language;
  const dialect =
    useDialect && dialectCultureCode && dialects.length > 1
      ? dialects.find(({ cultureCode }) => cultureCode === dialectCultureCode)
      : undefined;
  return {
    name: dialect?.name || language.name,
    nativeName: dialect?.nativeName || language.nativeName,
  };
}
