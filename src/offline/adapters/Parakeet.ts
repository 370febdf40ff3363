/*
 * Opens a speech model, wraps it in a session and gives that session a way to fill in the language
 * of its results. With one chosen language, that language is used. With two, the text goes to a
 * detector, which is opened when first needed. `dispose` ends the session and then the detector.
 */
import { offlineAdapterIds } from "../catalogue/adapterIds";
import { matchLanguage } from "../catalogue/matchLanguage";
import type { LanguageCodePair } from "../contract/labSettings";
import type { TranscriptionResult } from "../contract/pipelineExecutor";
import { open } from "../inference/sharedInference";
import type { AdapterContext, LanguageTextDetector, Transcriber } from "./adapterContract";
import { NativeLanguageTextDetector } from "./NativeLanguageTextDetector";
import { NativeTranscriptionSession } from "./NativeTranscriptionSession";
import { languageEvidenceIsConfident } from "./textLanguage";

/** Transcribes speech. The language is detected from the transcribed text, not from the audio. */
export class Parakeet implements Transcriber {
  readonly capability = "transcriber";
  readonly #context: AdapterContext;
  #session: NativeTranscriptionSession | undefined;
  /**
   * Holds the promise rather than the detector, so later results share one opening. If that fails,
   * the error reaches the session through `#resolve` and ends it.
   */
  #detector: Promise<LanguageTextDetector> | undefined;

  constructor(context: AdapterContext) {
    this.#context = context;
  }

  async start(
    languages: readonly LanguageCodePair[],
    onResult: (result: TranscriptionResult) => void,
    onFailure: (error: Error) => void,
  ): Promise<NativeTranscriptionSession> {
    const { files, signal, stage, backgroundWork } = this.#context;
    // Measured until the model is open; the session reports it with the results of its first turn.
    const start = performance.now();
    const adapterId = stage?.adapter ?? offlineAdapterIds.transcriber;
    const options = { languages: languages.map(({ cultureCode }) => cultureCode) };
    const model = await open({ adapterId, files, options }, signal);
    this.#session = new NativeTranscriptionSession(model, {
      onResult,
      onFailure,
      resolve: (result) => this.#resolve(result, languages),
      loadMs: performance.now() - start,
      backgroundWork,
    });
    return this.#session;
  }

  dispose = async (): Promise<void> => {
    const detector = this.#detector;
    this.#detector = undefined;
    // The session goes first, since it may still be resolving a result with the detector.
    await this.#session?.dispose();
    // A detector that failed to open leaves nothing to dispose, and its error must not make the
    // disposal fail.
    await detector?.then(
      (opened) => opened.dispose(),
      () => {},
    );
  };

  async #resolve(
    result: TranscriptionResult,
    languages: readonly LanguageCodePair[],
  ): Promise<TranscriptionResult> {
    const [only, other] = languages;
    if (only && !other) return { ...result, language: only.cultureCode };
    this.#detector ??= NativeLanguageTextDetector.create(this.#context);
    const evidence = await (await this.#detector).detect(result.text, languages);
    const isSure = languageEvidenceIsConfident(evidence);
    // An unsure detection gives no side, so the language stays empty. With English and Spanish
    // chosen, a confident `sv` gives no side either but is reported as `detectedLanguage`.
    const side = isSure ? matchLanguage(evidence.language, languages) : undefined;
    // Two dialects of one language both match, and `matchLanguage` finds neither. That is no third language.
    const isOther = isSure && !languages.some((one) => matchLanguage(evidence.language, [one]));
    // Removes any value that came with the result, so that `detectedLanguage` is present only if
    // it was determined here.
    const { detectedLanguage: _, ...rest } = result;
    return {
      ...rest,
      language: side?.cultureCode ?? "",
      languageUncertain: !isSure,
      ...(isOther && { detectedLanguage: evidence.language }),
    };
  }
}
