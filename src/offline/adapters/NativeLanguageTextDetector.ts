/*
 * Asks the native model for the language of a text and relates the answer to the languages that
 * were chosen. `create` opens the model, `detect` may then be called repeatedly, and `dispose`
 * gives the model up.
 */
import { offlineAdapterIds } from "../catalogue/adapterIds";
import { baseLanguage } from "#/texts/baseLanguage";
import { matchLanguage } from "../catalogue/matchLanguage";
import type { LanguageCodePair } from "../contract/labSettings";
import type { LanguageEvidence } from "../contract/stageOutput";
import type { NativeInference } from "../inference/NativeInference";
import { open } from "../inference/sharedInference";
import type { AdapterContext, LanguageTextDetector } from "./adapterContract";

/** Detects a text's language with the phone's own language identifier, which needs no model files. */
export class NativeLanguageTextDetector implements LanguageTextDetector {
  readonly capability = "languageTextDetector";
  readonly #model: NativeInference;

  private constructor(model: NativeInference) {
    this.#model = model;
  }

  static async create({
    signal,
  }: Pick<AdapterContext, "signal">): Promise<NativeLanguageTextDetector> {
    return new NativeLanguageTextDetector(
      await open({ adapterId: offlineAdapterIds.languageTextDetector, files: {} }, signal),
    );
  }

  async detect(text: string, languages: readonly LanguageCodePair[]): Promise<LanguageEvidence> {
    // The model gets base languages, while the match below uses the full pairs, so that the result
    // can name the code the caller knows.
    const evidence = await this.#model.run("detect", {
      text,
      languages: languages.map(({ translationCode }) => baseLanguage(translationCode)),
    });
    const side = matchLanguage(evidence.language, languages);
    // The evidence is kept even if it fits none of the pairs; the matched code is then null.
    return { ...evidence, matchedLanguageCode: side?.translationCode ?? null };
  }

  /**
   * An arrow function in a field, so it keeps its `this` when passed on by itself.
   */
  dispose = (): Promise<void> => this.#model.dispose();
}
