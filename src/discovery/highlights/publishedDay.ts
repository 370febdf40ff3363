import { format } from "date-fns/format";
import { isSameYear } from "date-fns/isSameYear";
import { getDateFnsLocale } from "#/texts/dates";

/** The day of an announcement, as short as it can be: "4 Mar", with the year only where it is another one. */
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
