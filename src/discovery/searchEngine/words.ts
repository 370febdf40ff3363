/** Letters without a separate accent that are often typed differently. */
const written: Record<string, string> = {
  ß: "ss",
  ø: "o",
  æ: "ae",
  œ: "oe",
  ł: "l",
  đ: "d",
  ı: "i",
  // Arabic and Persian letters that are often left out or confused.
  ء: "",
  ى: "ي",
  ی: "ي",
  ة: "ه",
  ک: "ك",
};
const writtenOtherwise = new RegExp(`[${Object.keys(written).join("")}]`, "g");

/** Accents, Arabic vowel signs, and the stroke that stretches Arabic words. */
const signs = /[\p{Script=Inherited}ـ]/gu;
const umlaut = /([aou])\u0308/g;

const separators = /[^\p{L}\p{M}\p{N}]+/u;

const plain = (text: string) =>
  text.replace(signs, "").replace(writtenOtherwise, (letter) => written[letter]!);

/** Most texts are plain, and removing accents takes most of the time. */
const isPlain = (text: string) => !/[^ -~\s]/.test(text);

/** The words of a text in lower case and without accents. */
export function toWords(text: string): string[] {
  const small = text.toLowerCase();
  const letters = isPlain(small) ? small : plain(small.normalize("NFKD"));
  return letters.split(separators).filter(Boolean);
}

/** The same, and "müde" also as "muede". */
export function toWordForms(text: string): string[] {
  const words = toWords(text);
  if (isPlain(text)) return words;
  const letters = text.toLowerCase().normalize("NFKD").replace(umlaut, "$1e");
  return [...words, ...toWords(letters)];
}
