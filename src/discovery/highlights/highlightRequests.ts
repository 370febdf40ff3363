import { format } from "date-fns/format";
import { readDate, readList, type ReadRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import type { ContentHighlight, Culture } from "#/services/records";
import { getRemoteConfigValue } from "#/services/remoteConfig";

const CONTENT_HIGHLIGHT_DAY_LIMIT_FALLBACK = 100;

/** For how many days content counts as new, and how many each further window covers. */
export const getHighlightDayLimit = (): number =>
  getRemoteConfigValue("whats_new_days_limit").asNumber() || CONTENT_HIGHLIGHT_DAY_LIMIT_FALLBACK;

const readHighlight: ReadRecord<ContentHighlight> = (record) => {
  const publishDate = readDate(record.publishDate);
  const isUsable =
    typeof record.id === "number" && (record.contentType !== "Language" || !!record.language);
  return isUsable && publishDate ? ({ ...record, publishDate } as ContentHighlight) : undefined;
};

const writeDay = (date: Date | undefined) => date && format(date, "yyyy-MM-dd");

/** What was published from the first day to the last, both included; without a day on a side, all of that side. */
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
