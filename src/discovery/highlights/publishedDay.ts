import { format } from "date-fns/format";
import { isSameYear } from "date-fns/isSameYear";
import { getDateFnsLocale } from "#/texts/dates";

/** The day of a highlight, such as "4 Mar". Contains the year if it isn't the current one. */
export function getPublishedDay(
  publishDate: string,
  culture: string | undefined,
  now = new Date(),
): string {
  const date = new Date(publishDate);
  const locale = getDateFnsLocale(culture);
  if (!locale) return format(date, "yyyy-MM-dd");
  return format(date, isSameYear(date, now) ? "d MMM" : "d MMM yyyy", { locale });
}
