/** Languages with a decimal point. All others of the synthesizer's languages write "1,5". */
const languagesWithPoint = new Set(["ar", "en", "hi", "ja", "ko"]);

/** Arabic and Hindi digits. */
const ownDigits = /[\u0660-\u0669\u06F0-\u06F9\u0966-\u096F]/g;
const toPlainDigit = (digit: string) => {
  const code = digit.charCodeAt(0);
  return String(code < 0x0900 ? code % 16 : code - 0x0966);
};

/** The place between the 1 and the rest of "1½", "10⁹" and "10⁻⁹". Without a space there, "1½" would become "11/2". */
const hiddenGaps =
  /(?<=\p{Nd})(?=[\p{No}\u207A\u207B\u208A\u208B])|(?<=\p{No})(?=\p{Nd})|(?<=\p{L})(?=[¼-¾⅐-⅟↉])/gu;

/** "1-1/2" is one number in English. In other languages, and in "1-0-1/2", the hyphen separates two numbers. */
const hyphenInNumber = /(?<![\d-])(\d+)-(?=\d[/\u2044]\d(?![\d/-]))/g;

/** A fraction, with the whole number before it. Leaves out dates, blood pressures and names such as "L3/4". */
const fraction =
  /(?<![A-Za-z\d/\u2044]|\d[.,:])(?:(\d+)\s+)?(\d{1,2})([/\u2044])(\d{1,2})(?![\d/\u2044]|[.,]\d|\s+(?:19|20)\d\d(?!\d))/g;

/** Most numbers with a slash are no fractions. These are, and thirds only after a whole number. */
const usualFractions = /^(1\/[24]|3\/4)$/;
const usualEndings = /^(1\/[234]|2\/3|3\/4)$/;

/** Rewrites numbers so that the synthesizer reads them correctly: "1½" becomes "1.5" or "1,5", not "11 2". */
export function plainNumbers(text: string, language: string): string {
  const sign = languagesWithPoint.has(language) ? "." : ",";
  const plain = text
    .replace(ownDigits, toPlainDigit)
    .replace(/(?<=\d)\u066B(?=\d)/g, ".")
    .replace(hiddenGaps, " ")
    .normalize("NFKD");
  return (language === "en" ? plain.replace(hyphenInNumber, "$1 ") : plain)
    .replace(fraction, (written, whole: string | undefined, top, slash, bottom) => {
      const value = Number(top) / Number(bottom);
      const usual = whole ? usualEndings : usualFractions;
      const isMeant = slash === "/" ? usual.test(`${top}/${bottom}`) : value < 1;
      return isMeant
        ? `${whole ?? 0}${sign}${value.toFixed(3).slice(2).replace(/0+$/, "")}`
        : written;
    })
    .replace(/\u2044/g, "/");
}
