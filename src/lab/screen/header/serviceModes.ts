/*
 * Gives each service mode its English name; the record type demands an entry for every mode.
 */
import type { LinguisticMode } from "#/offline/contract/labSettings";

export const SERVICE_MODE = "Service mode";

export const serviceModes: Record<LinguisticMode, string> = {
  translate: "Translate",
  dictate: "Dictate",
};
