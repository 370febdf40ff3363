import { format } from "date-fns/format";
import { readDate, readList, type ReadRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import type { ContentHighlight, Culture } from "#/services/records";
import { getRemoteConfigValue } from "#/services/remoteConfig";

const CONTENT_HIGHLIGHT_DAY_LIMIT_FALLBACK = 100;

/** How many days content counts as new. Older highlights are fetched in periods of the same length. */
export const getHighlightDayLimit = (): number =>
  getRemoteConfigValue("whats_new_days_limit").asNumber() || CONTENT_HIGHLIGHT_DAY_LIMIT_FALLBACK;

const readHighlight: ReadRecord<ContentHighlight> = (record) => {
  const publishDate = readDate(record.publishDate);
  const isUsable =
    typeof record.id === "number" && (record.contentType !== "Language" || !!record.language);
  return isUsable && publishDate ? ({ ...record, publishDate } as ContentHighlight) : undefined;
};

const writeDay = (date: Date | undefined) => date && format(date, "yyyy-MM-dd");

/** Fetches the highlights from `start` to `end`, both included. Without one of them the period is open. */
export const askForHighlights = (
  culture: Culture,
  packageKeys: readonly string[],
  { start, end }: { start?: Date; end?: Date },
) =>
  askBackend(
    ApiEndpoints.getContentHighlights(
      culture,
      { startDate: writeDay(start), endDate: writeDay(end) },
      packageKeys,
    ),
    readList(readHighlight),
  );
