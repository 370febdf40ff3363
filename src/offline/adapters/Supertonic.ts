/*
 * Turns a text into audio by planning chunks and running the model on one after another.
 * `synthesize` opens the shared model, takes chunks from the front of the plan, trims the silence
 * at split sentences and hands the pieces to `onChunk` in order. A chunk whose audio would be too
 * long is split and put back into the plan. The caller, the session and `dispose` can each stop a
 * call, and all three end in the same cancellation error.
 */
import { unlessAborted, whenAborted } from "#/platform/scheduling/aborting";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { offlineAdapterIds } from "../catalogue/adapterIds";
import { baseLanguage } from "#/texts/baseLanguage";
import { cancelledOnDevice } from "../contract/LinguisticExecutionError";
import type { NativeInference } from "../inference/NativeInference";
import { open } from "../inference/sharedInference";
import type { AdapterContext, SpokenText, Synthesizer } from "./adapterContract";
import {
  type SpeechChunk,
  planSupertonicSpeech,
  splitSupertonicOverflow,
} from "./planSupertonicSpeech";
import { trimSupertonicAudio } from "./trimSupertonicAudio";

const CHUNK_LIMIT_MS = 120_000;
/** In characters. Used where speech recognition waits for each chunk. */
const SHORT_CHUNK = 80;

/** Synthesizes speech, chunk by chunk. */
export class Supertonic implements Synthesizer {
  readonly capability = "synthesizer";
  readonly #context: AdapterContext;
  readonly #disposal = new AbortController();
  #model: Promise<NativeInference> | undefined;

  constructor(context: AdapterContext) {
    this.#context = context;
  }

  async prepare(): Promise<void> {
    await this.#open();
  }

  async synthesize({ text, language, onChunk }: SpokenText, signal: AbortSignal): Promise<void> {
    // Each call has its own controller, so that `#speak` can also abort it after a timeout without
    // touching the signals of others.
    const run = new AbortController();
    const stopListening = whenAborted([signal, this.#context.signal, this.#disposal.signal], () =>
      run.abort(),
    );
    const checkOn = () => {
      if (run.signal.aborted) throw cancelledOnDevice();
    };
    try {
      checkOn();
      const model = await this.#open();
      const base = baseLanguage(language);
      // Without a limit the planner allows 128 characters less the language tags, so 119 for "en".
      const limit = this.#context.backgroundWork ? SHORT_CHUNK : undefined;
      const plan = planSupertonicSpeech(text, base, limit);
      // Tells the trimming whether the chunk spoken last ended in the middle of a sentence. It
      // changes only after a chunk was spoken, so an overflow leaves it as it was.
      let continuesBefore = false;
      for (let chunk = plan.shift(); chunk; chunk = plan.shift()) {
        checkOn();
        const spoken = await this.#speak(model, chunk, base, run);
        checkOn();
        if (!spoken) {
          // The parts go to the front, since they must be heard before the rest of the plan.
          // Splitting throws for a single character, which keeps this from repeating forever.
          plan.unshift(...splitSupertonicOverflow(chunk, base));
          continue;
        }
        for (const piece of trimSupertonicAudio(spoken, continuesBefore, chunk.continues)) {
          // `onChunk` may itself lead to cancellation, so this is checked before each piece, not
          // just each chunk.
          checkOn();
          onChunk(piece);
        }
        continuesBefore = chunk.continues;
      }
    } finally {
      stopListening();
    }
  }

  dispose = async (): Promise<void> => {
    // Comes before the wait below, so that running calls stop and `#open` refuses new ones.
    this.#disposal.abort();
    // Does nothing if the model was never requested. A failed opening is ignored here, as it
    // leaves no model to dispose of.
    await this.#model?.then(
      (model) => model.dispose(),
      () => {},
    );
  };

  /** Opens the model on the first call; later calls share it. */
  async #open(): Promise<NativeInference> {
    const { files, signal, stage } = this.#context;
    const signals = [signal, this.#disposal.signal];
    // Checked first, so that a disposed adapter doesn't begin to load a model.
    if (signals.some(({ aborted }) => aborted)) throw cancelledOnDevice();
    const adapterId = stage?.adapter ?? offlineAdapterIds.synthesizer;
    // The promise is stored, not the model, so calls that overlap while it loads share one
    // opening.
    this.#model ??= open({ adapterId, files }, signal);
    return unlessAborted(this.#model, signals, cancelledOnDevice);
  }

  /** Gives undefined if the speech would be longer than the model can produce at once. */
  async #speak(
    model: NativeInference,
    { text }: SpeechChunk,
    language: string,
    run: AbortController,
  ): Promise<string[] | undefined> {
    // A function rather than a started run, so that the time limit counts from the moment it is
    // called, not from when it is handed to the scheduler.
    const speak = async () => {
      const speech = model.run("synthesize", { text, language }, run.signal);
      const inTime = withinLimit(speech, CHUNK_LIMIT_MS, "offline_processingTooSlow");
      return unlessAborted(inTime, [run.signal], cancelledOnDevice);
    };
    try {
      const { backgroundWork } = this.#context;
      // The `await` is needed for rejections to reach the `catch` below.
      return await (backgroundWork?.run("synthesis", speak, run.signal) ?? speak());
    } catch (error) {
      const code = error instanceof Error ? error.message : "";
      // The timeout only ends the waiting. The abort also cancels the run in the engine, while the
      // caller still gets the timeout error.
      if (code === "offline_processingTooSlow") run.abort();
      if (code === "offline_outputTooLarge") return undefined;
      throw error;
    }
  }
}
