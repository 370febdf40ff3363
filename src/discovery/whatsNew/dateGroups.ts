import type { ContentHighlight } from "#/services/records";
import { getPublishedDay } from "../highlights/publishedDay";
import { newestFirst } from "../highlights/visibleHighlights";

export interface DateGroup {
  day: string;
  highlights: ContentHighlight[];
}

/** Groups the highlights by day, newest first. */
export function groupByDate(
  highlights: readonly ContentHighlight[],
  culture: string | undefined,
  now?: Date,
): DateGroup[] {
  const groups = new Map<string, ContentHighlight[]>();
  for (const highlight of newestFirst(highlights)) {
    const day = getPublishedDay(highlight.publishDate, culture, now);
    groups.set(day, [...(groups.get(day) ?? []), highlight]);
  }
  return [...groups].map(([day, published]) => ({ day, highlights: published }));
}
