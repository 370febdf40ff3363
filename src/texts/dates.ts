/*
 * Finds the date-fns locale for a culture code among the locales bundled here, first by the full
 * code and then by the language alone.
 */
import type { Locale } from "date-fns";
import { ar } from "date-fns/locale/ar";
import { da } from "date-fns/locale/da";
import { de } from "date-fns/locale/de";
import { enGB } from "date-fns/locale/en-GB";
import { enUS } from "date-fns/locale/en-US";
import { es } from "date-fns/locale/es";
import { fi } from "date-fns/locale/fi";
import { fr } from "date-fns/locale/fr";
import { it } from "date-fns/locale/it";
import { nb } from "date-fns/locale/nb";
import { nl } from "date-fns/locale/nl";
import { pl } from "date-fns/locale/pl";
import { pt } from "date-fns/locale/pt";
import { ptBR } from "date-fns/locale/pt-BR";
import { sv } from "date-fns/locale/sv";
import { tr } from "date-fns/locale/tr";
import { uk } from "date-fns/locale/uk";

// The languages of the app's texts. Each one makes the first download larger.
const locales: Partial<Record<string, Locale>> = {
  ar,
  da,
  de,
  en: enGB,
  enGB,
  enUS,
  es,
  fi,
  fr,
  it,
  nb,
  nl,
  pl,
  pt,
  ptBR,
  sv,
  tr,
  uk,
};

/** The date formatter's locale. Undefined if the language isn't included. */
export function getDateFnsLocale(culture: string | undefined): Locale | undefined {
  if (!culture) return undefined;
  // "no-NO" is looked up as "nb-NO", since the table has Norwegian under `nb`.
  const code = culture === "no-NO" ? "nb-NO" : culture;
  // The keys have no hyphen: "pt-BR" finds `ptBR`, while "de-CH" finds no `deCH` and falls back to
  // `de`. Likewise "en-AU" gets the British locale that is listed under `en`.
  return locales[code.replace("-", "")] ?? locales[code.split("-")[0]!];
}
