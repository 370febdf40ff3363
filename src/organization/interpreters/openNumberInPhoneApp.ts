import { openApp, openLink } from "#/platform/links";
import type { Links } from "#/platform/links/types";
import { target } from "#/platform/target";

// The browser's variant takes nothing, since it opens no apps.
const openOtherApp: Links["openApp"] = openApp;

/** Digits of other scripts stand in blocks of ten, the zero first. */
const toPlainDigits = (text: string): string =>
  text.replace(/\p{Nd}/gu, (digit) => {
    const code = digit.codePointAt(0)!;
    let zero = code;
    while (/\p{Nd}/u.test(String.fromCodePoint(zero - 1)) && code - zero < 9) zero -= 1;
    return String(code - zero);
  });

/** Codes that a telephone would carry out, hours, and gaps between two numbers. */
const notOfNumber = /[*#][\d*#]*#|\b\d{1,2}\s?h\b|\b24\s?\/\s?7\b|\s{2,}/gi;
/** "+46 (0)8-123 45 67"; a stroke stands only behind an area code: "030/123456". */
const writtenNumber =
  /\+?\(?\d(?:[ .()\u2010-\u2015-]{0,3}\d){0,5}(?: ?\/ ?\d)?(?:[ .()\u2010-\u2015-]{0,3}\d)*/;

/** The number as it is dialled: the first one in the text, without what stands behind it. */
export function getDialledNumber(phoneNumber: string): string {
  const text = toPlainDigits(phoneNumber).replaceAll("\u00a0", " ").replace(notOfNumber, "|");
  const typed = writtenNumber.exec(text)?.[0] ?? "";
  // "+46 (0)8 …": the bracketed zero is for calls inside the country only.
  const international = typed.startsWith("+") ? typed.replace(/\(0\)/, "") : typed;
  return international.replace(/[^\d+]/g, "");
}

/** Hands a number to the telephone app. Where there is none, nothing happens. */
export function openNumberInPhoneApp(phoneNumber: string): void {
  const number = getDialledNumber(phoneNumber);
  if (number === "") return;
  const opening =
    target === "ios" ? openOtherApp(`telprompt:${number}`, "telprompt") : openLink(`tel:${number}`);
  opening.catch(() => {});
}
