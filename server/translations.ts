import { randomInt } from "node:crypto";
import type { Culture } from "../src/services/records";
import type { Translations } from "./contracts";
import { type PhraseRecord, type State, variantsIn } from "./state";

/** Answers that a test sets for a text. */
export interface ScriptedText {
  text: string;
  target?: string;
  translatedText?: string;
  accuracyScore?: number;
  language?: Culture;
  languageScore?: number;
}

const usualScore = 0.95;
const usualLanguageScore = 0.99;
const heardInSpanish = ["Me duele la cabeza.", "Sí, gracias."];

const plain = (text: string) =>
  text
    .trim()
    .replace(/[.?!]$/, "")
    .trim()
    .toLowerCase();

export class SampleTranslations implements Translations {
  private scripted: ScriptedText[] = [];
  private made = new Map<string, string>();

  constructor(private readonly state: State) {}

  script(texts: ScriptedText[]): void {
    this.scripted = texts;
  }

  reset(): void {
    this.scripted = [];
    this.made.clear();
  }

  translate(
    text: string,
    source: string,
    target: string,
  ): { translatedText: string; accuracyScore: number } {
    const answer = this.scripted.find(
      (entry) =>
        entry.text === text &&
        (entry.target ?? target) === target &&
        (entry.translatedText !== undefined || entry.accuracyScore !== undefined),
    );
    return {
      translatedText: answer?.translatedText ?? this.make(text, source, target),
      accuracyScore: answer?.accuracyScore ?? usualScore,
    };
  }

  detectTextLanguage(text: string): { language: Culture; score: number } | undefined {
    const answer = this.scripted.find(
      (entry) => entry.text === text && entry.language !== undefined,
    );
    if (answer?.language !== undefined)
      return { language: answer.language, score: answer.languageScore ?? usualLanguageScore };
    const language = this.cultureOf(text);
    return language === undefined ? undefined : { language, score: usualLanguageScore };
  }

  translationCodeOf(culture: Culture): string {
    const own =
      this.state.languages.find((language) => language.languageCode === culture) ??
      this.state.languages.find((language) =>
        language.dialects.some((dialect) => dialect.cultureCode === culture),
      );
    return own?.machineTranslationLanguageCode ?? "";
  }

  exactMatch(
    text: string,
    source: Culture,
    target: Culture,
  ): ReturnType<Translations["exactMatch"]> {
    const phrase = this.state.phrases.find(
      (entry) => says(entry, source, text) && variantsIn(entry, target).length,
    );
    return (
      phrase && {
        source: { id: phrase.id, variants: variantsIn(phrase, source) },
        target: { id: phrase.id, variants: variantsIn(phrase, target) },
      }
    );
  }

  /** The number is drawn once for a text and its languages, so that no screen can guess it. */
  private make(text: string, source: string, target: string): string {
    if (text.trim() === "") return "";
    const key = JSON.stringify([text, source, target]);
    const made = this.made.get(key) ?? `${text} [${target} ${randomInt(1000, 10_000)}]`;
    this.made.set(key, made);
    return made;
  }

  private cultureOf(text: string): Culture | undefined {
    const { languages, phrases } = this.state;
    const mark = /\[([\w-]+)(?: \d{4})?\]$/.exec(text.trim())?.[1];
    const named = languages.find(
      (language) =>
        mark && [language.languageCode, language.machineTranslationLanguageCode].includes(mark),
    );
    if (named) return named.languageCode;
    if (heardInSpanish.some((heard) => plain(heard) === plain(text))) return "es-ES";
    return languages.find(({ languageCode }) =>
      phrases.some((phrase) => says(phrase, languageCode, text)),
    )?.languageCode;
  }
}

function says(phrase: PhraseRecord, culture: Culture, text: string): boolean {
  return variantsIn(phrase, culture).some((variant) => plain(variant.text) === plain(text));
}
