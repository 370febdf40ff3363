import type { ContentGroup, ContentHighlight } from "#/services/records";
import type { ContentGroupsById } from "#/texts/contentGroupsSection";

export type HighlightedPhrase = NonNullable<ContentHighlight["phrases"]>[number];

interface AreaWithPhrases {
  area: ContentGroup;
  highlightedPhrases: HighlightedPhrase[];
}

/** Groups the phrases by area, in the order in which the areas first appear. A phrase can belong to several. */
export function getAreasWithPhrases(
  phrases: readonly HighlightedPhrase[],
  visibleGroups: ContentGroupsById,
): AreaWithPhrases[] {
  const areas = new Map<number, AreaWithPhrases>();
  for (const phrase of phrases)
    for (const id of phrase.areaIds ?? []) {
      const known = areas.get(id);
      const area = visibleGroups[id];
      if (known) known.highlightedPhrases.push(phrase);
      else if (area) areas.set(id, { area, highlightedPhrases: [phrase] });
    }
  return [...areas.values()];
}
