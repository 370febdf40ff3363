import { subDays } from "date-fns/subDays";
import { useEffect } from "react";
import type { ContentHighlight } from "#/services/records";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import {
  type HighlightedContentLookup,
  setHighlightedContentLookup,
} from "../contentHighlightSection";
import { getHighlightDayLimit } from "./highlightRequests";
import { selectContentHighlights } from "./visibleHighlights";

/** The groups and phrases that lists mark as new. */
export function findNewContent(
  highlights: readonly ContentHighlight[],
  since: Date,
): HighlightedContentLookup {
  const lookup: HighlightedContentLookup = { contentGroups: {}, phrases: {} };
  for (const { publishDate, contentType, contentGroup, phrases } of highlights) {
    if (Date.parse(publishDate) < since.getTime()) continue;
    if (contentType === "ContentGroup" && contentGroup)
      lookup.contentGroups[contentGroup.id] = true;
    if (contentType === "Phrases")
      for (const { labelId } of phrases ?? []) lookup.phrases[labelId] = true;
  }
  return lookup;
}

export function ContentHighlightDataHandler(): null {
  const dispatch = useAppDispatch();
  const highlights = useAppSelector(selectContentHighlights);
  useEffect(() => {
    const since = subDays(new Date(), getHighlightDayLimit());
    dispatch(setHighlightedContentLookup(findNewContent(highlights, since)));
  }, [dispatch, highlights]);
  return null;
}
