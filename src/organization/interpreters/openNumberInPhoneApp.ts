import { openApp, openLink } from "#/platform/links";
import type { Links } from "#/platform/links/types";
import { target } from "#/platform/target";

// The browser's variant takes nothing, since it opens no apps.
const openOtherApp: Links["openApp"] = openApp;

/** The number as it is dialled. What organizations type holds blanks, brackets and words. */
export function getDialledNumber(phoneNumber: string): string {
  const typed = phoneNumber.trim();
  // "+46 (0)8 …": the bracketed zero is for calls inside the country only.
  const international = typed.startsWith("+") ? typed.replace(/\(0\)/, "") : typed;
  return international
    .replace(/[^\d*#+]/g, "")
    .replace(/(?!^)\+/g, "")
    .replaceAll("#", "%23");
}

/** Hands a number to the telephone app. Where there is none, nothing happens. */
export function openNumberInPhoneApp(phoneNumber: string): void {
  const number = getDialledNumber(phoneNumber);
  if (!/\d/.test(number)) return;
  const opening =
    target === "ios" ? openOtherApp(`telprompt:${number}`, "telprompt") : openLink(`tel:${number}`);
  opening.catch(() => {});
}
