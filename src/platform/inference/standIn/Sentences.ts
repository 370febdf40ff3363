import type { StandInTranslator } from "#/offline/catalogue/standInModels";

type Sentence = StandInTranslator["sentences"][number];

/** Normalizes a text for comparison: without outer spaces and final punctuation, in lower case. */
export const plain = (text: string) =>
  text
    .trim()
    .replace(/[.?!]$/, "")
    .trim()
    .toLowerCase();

/** Translates the sentences it knows, and marks all other texts with the target language. */
export class Sentences {
  /** Keyed by content, since a model can be loaded more than once. */
  readonly #known = new Map<string, Sentence>();
  readonly #marked = new Map<string, string>();

  constructor(sentences: readonly Sentence[] = []) {
    this.learn(sentences);
  }

  learn(sentences: readonly Sentence[]): void {
    for (const sentence of sentences) this.#known.set(JSON.stringify(sentence), sentence);
  }

  translate = ({ text, source, target }: Record<string, string>): string => {
    const wanted = plain(text!);
    for (const sentence of this.#known.values()) {
      const translation = sentence[target!]?.[0];
      if (translation && sentence[source!]?.some((wording) => plain(wording) === wanted))
        return translation;
    }
    // The random number stays the same for a text and its languages. A screen can't make it up, so tests see whether a
    // text was really translated.
    const key = JSON.stringify([text, source, target]);
    const number = 1000 + Math.floor(Math.random() * 9000);
    const marked = this.#marked.get(key) ?? `${text} [${target} ${number}]`;
    this.#marked.set(key, marked);
    return marked;
  };

  /** The languages in which the text is a known sentence. */
  languagesOf(text: string): string[] {
    const wanted = plain(text);
    return [...this.#known.values()].flatMap((sentence) =>
      Object.keys(sentence).filter((language) =>
        sentence[language]!.some((wording) => plain(wording) === wanted),
      ),
    );
  }

  /** An unknown text counts as the first of the languages. */
  detect = ({ text, languages }: { text: string; languages: string[] }) => {
    const found = this.languagesOf(text);
    const mark = /\[([a-z]+)[^\]]*\]$/i.exec(text.trim())?.[1];
    const language =
      mark ?? languages.find((chosen) => found.includes(chosen)) ?? found[0] ?? languages[0];
    return { language, score: 0.99 };
  };
}
