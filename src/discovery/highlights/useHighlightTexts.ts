import type { ContentHighlight } from "#/services/records";
import { fillPlaceholders, useAppText } from "#/texts/appText";

/** "1 new phrase", "12 new phrases". */
export function useNewPhrasesText(count: number): string {
  const one = useAppText("contentHighlight_newPhraseSingularTitle");
  const several = useAppText("contentHighlight_newPhrasesTitle");
  return count === 1 ? one : fillPlaceholders(several, { phrase_count: count });
}

/** A highlight's title: the name of a group or a language, or the number of new phrases. */
export function useHighlightTitle(highlight: ContentHighlight): string {
  const newPhrases = useNewPhrasesText(highlight.phrases?.length ?? 0);
  const { contentType, contentGroup, language } = highlight;
  if (contentType === "ContentGroup") return contentGroup?.name ?? "";
  if (contentType === "Language") return language?.name ?? "";
  return contentType === "Phrases" ? newPhrases : "";
}

export function useNewLanguageText({ language }: ContentHighlight): string {
  const text = useAppText("contentHighlight_newLanguageDescription");
  return fillPlaceholders(text, { language_name: language?.name ?? "" });
}
