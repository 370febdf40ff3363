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

/** Codes that a telephone would carry out, hours, dates, and what stands in brackets behind a number. */
const notOfNumber = new RegExp(
  [
    String.raw`(?<=(?:\d\D{0,3}){6})\(`,
    String.raw`\b\d?\d[.:]\d\d ?[\p{Pd}\u2212] ?\d?\d[.:]\d\d\b`,
    String.raw`\b(?:[01]?\d|2[0-3]):[0-5]\d\b`,
    // "8-17 08-123 45 67": no area code begins so.
    String.raw`(?<!\d[^\p{L}\d]{0,3})(?:[1-9]|1\d|2[0-4]) ?[\p{Pd}\u2212] ?(?:1\d|2[0-4])(?= \+| \(?0)`,
    String.raw`\b20\d\d-\d\d-\d\d\b`,
    String.raw`[*#][\d*#]*#`,
    String.raw`\b\d{1,2}\s?h\b`,
    String.raw`\b24\s?\/\s?7\b`,
    String.raw`\([^)\d]*\d{1,2}(?:[.:]\d\d)?\s?\p{Pd}[^)]*\)`,
  ].join("|"),
  "giu",
);
/**
 * A wide gap lies between two numbers only where the first one is whole and the next one begins: "112  08-123 45",
 * but not "08-123  45 67".
 */
const gapBetweenNumbers =
  /(?<=(?:\d\D{0,3}){7}|(?<!\d.*)(?:11[0-35]|911|999)) {2,}(?=\+|\(?0(?:\D{0,3}\d){4}|1\d\d(?:\D|$))/g;

const gap = String.raw`[ .()\p{Pd}\u2212]{0,3}`;
/** "030/123456": behind an area code a stroke goes on with the number, elsewhere it begins another one. */
const areaCodeAndStroke = String.raw`(?:\+ ?\(?[1-9]|\(?0)(?:${gap}\d){1,5}\)? ?\/ ?(?=[1-9])`;
/** ",,1234#": after a pause the telephone goes on with digits for whoever answers. */
const pauseAndDigits = String.raw`(?: ?,{2,} ?\d+#?| ?, ?\d+#)?`;
const writtenNumber = new RegExp(
  String.raw`(?<number>(?:${areaCodeAndStroke})?(?:\+ ?)?\(?\d(?:${gap}\d)*)(?<more>${pauseAndDigits})`,
  "gu",
);

const shortestWhole = 6;
/** With the trunk's zero; longer ones are several that can't be told apart. */
const longest = 15;
const emergency = /^(?:11[0-35]|911|999)$/;

interface Written {
  dialled: string;
  digits: number;
  /** No word before it tells what it may be instead, such as a room. */
  isFirstThing: boolean;
}

function findWritten(text: string): Written[] {
  return [...text.matchAll(writtenNumber)].map(({ index, groups }) => {
    const { number = "", more = "" } = groups ?? {};
    // "+46 (0)8 …": the bracketed zero is for calls inside the country only.
    const international = number.startsWith("+") ? number.replace(/\(0\)/, "") : number;
    const plain = international.replace(/[^\d+]/g, "");
    return {
      dialled: plain + more.replace(/ /g, ""),
      digits: plain.replace("+", "").length,
      isFirstThing: !/[\p{L}\d]/u.test(text.slice(0, index)),
    };
  });
}

/** The number as it is dialled: the first one in the text. Nothing where one can't tell which digits it is. */
export function getDialledNumber(phoneNumber: string): string {
  const text = toPlainDigits(phoneNumber)
    // Invisible marks come along with what is copied from a list of contacts.
    .replace(/\p{Cf}/gu, "")
    .replace(/[\p{Zs}\t]/gu, " ")
    .replace(notOfNumber, "|")
    .replace(gapBetweenNumbers, "|")
    .replace(/ +/g, " ");
  const written = findWritten(text);
  const [first] = written;
  if (first?.isFirstThing && emergency.test(first.dialled)) return first.dialled;
  const whole = written.filter(({ digits }) => digits >= shortestWhole);
  // A number in a register has neither a country's nor an area's code.
  const chosen =
    whole.find(({ dialled }) => /^[+0]/.test(dialled)) ??
    whole[0] ??
    // A short one could as well be a room or a floor.
    (first?.isFirstThing && first.digits >= 3 ? first : undefined);
  return chosen && chosen.digits <= longest ? chosen.dialled : "";
}

/** Hands a number to the telephone app. Where there is none, nothing happens. */
export function openNumberInPhoneApp(phoneNumber: string): void {
  // In an address the bare sign would end the number.
  const number = getDialledNumber(phoneNumber).replace("#", "%23");
  if (number === "") return;
  const opening =
    target === "ios" ? openOtherApp(`telprompt:${number}`, "telprompt") : openLink(`tel:${number}`);
  opening.catch(() => {});
}
