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

/** Codes that a telephone would carry out, hours, and what stands in brackets behind a number. */
const notOfNumber =
  /(?<=(?:\d\D{0,3}){6})\(|\b(?:[01]?\d|2[0-3]):[0-5]\d\b|[*#][\d*#]*#|\b\d{1,2}\s?h\b|\b24\s?\/\s?7\b|\([^)\d]*\d{1,2}(?:[.:]\d\d)?\s?\p{Pd}[^)]*\)/giu;
/**
 * A wide gap lies between two numbers only where the first one is whole and the next one begins: "112  08-123 45",
 * but not "08-123  45 67".
 */
const gapBetweenNumbers =
  /(?<=(?:\d\D{0,3}){7}|(?<!\d.*)(?:11[0-35]|911|999)) {2,}(?=\+|\(?0(?:\D{0,3}\d){4}|1\d\d(?:\D|$))/g;

const gap = String.raw`[ .()\p{Pd}\u2212]{0,3}`;
/** "030/123456": behind an area code a stroke goes on with the number, elsewhere it begins another one. */
const areaCodeAndStroke = String.raw`(?:\+ ?\(?[1-9]|\(?0)(?:${gap}\d){1,5}\)? ?\/ ?(?=[1-9])`;
const writtenNumber = new RegExp(
  String.raw`(?:${areaCodeAndStroke})?(?:\+ ?)?\(?\d(?:${gap}\d)*`,
  "gu",
);

/** The number as it is dialled: the first one in the text, without what stands behind it. */
export function getDialledNumber(phoneNumber: string): string {
  const text = toPlainDigits(phoneNumber)
    // Invisible marks come along with what is copied from a list of contacts.
    .replace(/\p{Cf}/gu, "")
    .replace(/[\p{Zs}\t]/gu, " ")
    .replace(notOfNumber, "|")
    .replace(gapBetweenNumbers, "|")
    .replace(/ +/g, " ");
  const written = text.match(writtenNumber) ?? [];
  // "Floor 3, 08-123 45 67": hardly any number is that short.
  const typed = written.find((number) => /(?:\d\D*){3}/.test(number)) ?? written[0] ?? "";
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
