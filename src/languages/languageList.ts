import type { Language } from "#/services/records";
import { foldText } from "#/texts/foldText";
import { baseLanguage } from "#/texts/baseLanguage";

export interface LanguageSection {
  title: string;
  languages: readonly Language[];
}

/** The sections below the search field, from top to bottom. */
export interface LanguageSections {
  recent?: LanguageSection;
  main: LanguageSection;
  liveTranslate?: LanguageSection;
}

/** Keeps the languages whose translated or own name holds the search text. */
export function filterBySearchTerm(
  languages: readonly Language[],
  searchText: string,
): readonly Language[] {
  const wanted = foldText(searchText.trim());
  if (!wanted) return languages;
  return languages.filter(({ name, nativeName }) =>
    [name, nativeName].some((one) => foldText(one ?? "").includes(wanted)),
  );
}

const { compare } = new Intl.Collator();

export const sortByTranslatedName = <T extends { name?: string }>(items: readonly T[]): T[] =>
  [...items].sort((a, b) => compare(a.name ?? "", b.name ?? ""));

export function moveToFront(
  languages: readonly Language[],
  id: number | undefined,
): readonly Language[] {
  const found = languages.find((language) => language.id === id);
  return found ? [found, ...languages.filter((language) => language !== found)] : languages;
}

/** The row to show as chosen: the language itself, else another form of it. */
export function getActiveLanguageLocale(
  languages: readonly Language[],
  selected: string | undefined,
): string | undefined {
  if (!selected || languages.some(({ languageCode }) => languageCode === selected)) return selected;
  const base = baseLanguage(selected);
  return (
    languages.find(({ languageCode }) => baseLanguage(languageCode) === base)?.languageCode ??
    selected
  );
}

/** Looks up recently chosen languages; those that aren't offered any more drop out. */
export const findLanguages = (
  languages: readonly Language[],
  codes: readonly string[],
): Language[] =>
  codes.flatMap((code) => languages.find(({ languageCode }) => languageCode === code) ?? []);

interface LanguageListContent {
  searchText: string;
  visible: readonly Language[];
  visibleForLiveTranslate: readonly Language[];
  recentCodes: readonly string[];
  recent: readonly Language[];
  labels: { recent: string; main: string; liveTranslate: string };
}

/** None where no language was found. */
export function getLanguageSections(content: LanguageListContent): LanguageSections | undefined {
  const { visible, visibleForLiveTranslate, labels } = content;
  if (visible.length === 0 && visibleForLiveTranslate.length === 0) return undefined;
  const showsRecent = content.recentCodes.length > 0 && content.searchText === "";
  return {
    recent: showsRecent ? { title: labels.recent, languages: content.recent } : undefined,
    main: { title: labels.main, languages: visible },
    liveTranslate:
      visibleForLiveTranslate.length > 0
        ? { title: labels.liveTranslate, languages: visibleForLiveTranslate }
        : undefined,
  };
}
