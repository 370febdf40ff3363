import { format } from "date-fns/format";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { getDateFnsLocale } from "./dates";

/** "PPP": a long date; "PPP p": with the time; "HH:mm": the time alone. */
type DatePattern = "PPP" | "PPP p" | "HH:mm";

const write = (culture: string | undefined, time: Date | string, pattern: DatePattern): string => {
  const date = new Date(time);
  return Number.isNaN(date.getTime())
    ? ""
    : format(date, pattern, { locale: getDateFnsLocale(culture) });
};

/** Returns a function that formats times in the user's language. */
export function useDateText() {
  const culture = useAppSelector(selectUserLocale);
  return (time: Date | string, pattern: DatePattern) => write(culture, time, pattern);
}

/** The same for code outside views. */
export const dateTextNow = (time: Date | string, pattern: DatePattern): string =>
  write(selectUserLocale(getStore().getState()), time, pattern);
