import { plain, Sentences } from "../src/platform/inference/standIn/Sentences";
import type { Culture } from "../src/services/records";
import type { DetectedLanguage, Translations } from "./contracts";
import { checkScript, isNumber, isText } from "./control/checkScript";
import { baseOf, knownSentences } from "./knownSentences";
import { type PhraseRecord, type State, variantsIn } from "./state";

/** Answers that a test sets for a text. */
export interface ScriptedText extends Pick<
  DetectedLanguage,
  "language" | "alternatives" | "matchedLanguageCode" | "delayMs"
> {
  text: string;
  target?: string;
  translatedText?: string;
  accuracyScore?: number;
  languageScore?: number;
}

const isOfTranslation = ({ translatedText, accuracyScore }: ScriptedText) =>
  translatedText !== undefined || accuracyScore !== undefined;
const isOfLanguage = (entry: ScriptedText) =>
  [entry.language, entry.languageScore, entry.alternatives, entry.matchedLanguageCode].some(
    (field) => field !== undefined,
  );

const usualScore = 0.95;
const usualLanguageScore = 0.99;
export class SampleTranslations implements Translations {
  private scripted: ScriptedText[] = [];
  private sentences = new Sentences(knownSentences);

  constructor(private readonly state: State) {}

  script(texts: ScriptedText[]): void {
    checkScript(texts, {
      target: isText,
      translatedText: isText,
      accuracyScore: isNumber,
      language: isText,
      languageScore: isNumber,
      alternatives: Array.isArray,
      matchedLanguageCode: (value) => value === null || isText(value),
      delayMs: isNumber,
    });
    this.scripted = texts;
  }

  reset(): void {
    this.scripted = [];
    this.sentences = new Sentences(knownSentences);
  }

  translate(text: string, source: string, target: string): ReturnType<Translations["translate"]> {
    // An entry with only a delay applies to both translation and detection.
    const answer = this.scripted.find(
      (entry) =>
        entry.text === text &&
        (entry.target ?? target) === target &&
        (isOfTranslation(entry) || !isOfLanguage(entry)),
    );
    return {
      translatedText: answer?.translatedText ?? this.known(text, source, target),
      accuracyScore: answer?.accuracyScore ?? usualScore,
      delayMs: answer?.delayMs,
    };
  }

  detectTextLanguage(text: string): DetectedLanguage {
    const answer = this.scripted.find(
      (entry) => entry.text === text && (isOfLanguage(entry) || !isOfTranslation(entry)),
    );
    return {
      language: answer?.language ?? this.cultureOf(text),
      score: answer?.languageScore ?? usualLanguageScore,
      alternatives: answer?.alternatives,
      matchedLanguageCode: answer?.matchedLanguageCode,
      delayMs: answer?.delayMs,
    };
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

  private known(text: string, source: string, target: string): string {
    return text.trim() && this.sentences.translate({ text, source, target });
  }

  private cultureOf(text: string): Culture | undefined {
    const { languages } = this.state;
    const mark = /\[([\w-]+)(?: \d{4})?\]$/.exec(text.trim())?.[1];
    const named = languages.find(
      (language) =>
        mark && [language.languageCode, language.machineTranslationLanguageCode].includes(mark),
    );
    if (named) return named.languageCode;
    const said = this.sentences.languagesOf(text);
    return languages.find(({ languageCode }) => said.includes(baseOf(languageCode)))?.languageCode;
  }
}

function says(phrase: PhraseRecord, culture: Culture, text: string): boolean {
  return variantsIn(phrase, culture).some((variant) => plain(variant.text) === plain(text));
}
