import type { Answer } from "#/services/askBackend";
import { createLatestOnly } from "#/state/latestOnly";
import type { AudioRecorderController } from "../microphone/AudioRecorderController";
import type { DetectedLanguage } from "./detectionResult";

export const SAMPLE_MS = 6000;
/** Less tells nothing about a language. */
const SHORTEST_SAMPLE_MS = 2000;

export type LanguageDetectorPhase = "idle" | "starting" | "recording" | "loading";

interface LanguageDetectorMeans {
  requestPermission: () => Promise<boolean>;
  createRecorder: () => AudioRecorderController;
  readSample: (filePath: string) => Promise<FormData>;
  detectLanguage: (sample: FormData) => Promise<Answer<DetectedLanguage[]>>;
  playStartCue: () => void;
  playStopCue: (kind: "stop-good" | "stop-bad") => void;
  tellRefusal: (error: unknown) => void;
  tellFailure: () => void;
  offerAnotherTry: () => Promise<boolean>;
}

interface LanguageDetectorListeners {
  onPhase: (phase: LanguageDetectorPhase) => void;
  onLevel: (level: number) => void;
  /** Nothing while the next sample is taken. */
  onDetected: (languages?: DetectedLanguage[]) => void;
}

/** Records a few seconds of speech and asks which languages it may be. */
export class LanguageDetector {
  #phase: LanguageDetectorPhase = "idle";
  #recorder?: AudioRecorderController;
  #startedAt = 0;
  #end?: ReturnType<typeof setTimeout>;
  readonly #runs = createLatestOnly();
  #listeners?: LanguageDetectorListeners;
  readonly #means: LanguageDetectorMeans;

  constructor(means: LanguageDetectorMeans) {
    this.#means = means;
  }

  listen(listeners: LanguageDetectorListeners): void {
    this.#listeners = listeners;
  }

  async start(): Promise<void> {
    if (this.#phase !== "idle") return;
    const isLatest = this.#runs.begin();
    this.#enter("starting");
    this.#listeners?.onDetected();
    const isAllowed = await this.#means.requestPermission();
    if (!isLatest()) return;
    if (!isAllowed) return this.#enter("idle");
    const recorder = this.#means.createRecorder();
    this.#recorder = recorder;
    try {
      await recorder.start({
        onChunk: (_pcm, level) => this.#listeners?.onLevel(level),
        onInterrupted: () => void this.stop(),
        keepsFile: true,
      });
    } catch (error) {
      if (!isLatest()) return;
      this.abandon();
      this.#means.tellRefusal(error);
      return;
    }
    if (!isLatest()) return;
    this.#means.playStartCue();
    this.#startedAt = Date.now();
    this.#end = setTimeout(() => void this.stop(), SAMPLE_MS);
    this.#enter("recording");
  }

  /** Sends the sample, if it is long enough to tell anything. */
  async stop(): Promise<void> {
    const recorder = this.#recorder;
    if (this.#phase !== "recording" || !recorder) return;
    if (Date.now() - this.#startedAt < SHORTEST_SAMPLE_MS) {
      this.abandon();
      this.#means.playStopCue("stop-bad");
      return;
    }
    const isLatest = this.#runs.begin();
    clearTimeout(this.#end);
    this.#enter("loading");
    const file = await recorder.stop();
    this.#listeners?.onLevel(0);
    if (isLatest()) this.#means.playStopCue("stop-good");
    // Read once: until the user tries again, another tab of the app may have cleared the folder.
    const sample = file && (await this.#means.readSample(file.filePath).catch(() => undefined));
    const languages = sample && (await this.#detect(sample, isLatest));
    void file?.cleanup();
    if (!isLatest()) return;
    if (!sample) this.#means.tellFailure();
    this.#recorder = undefined;
    this.#listeners?.onDetected(languages);
    this.#enter("idle");
  }

  /** Whatever is under way ends, and nothing comes of it. */
  abandon(): void {
    this.#runs.cancel();
    clearTimeout(this.#end);
    this.#recorder?.dispose();
    this.#recorder = undefined;
    this.#listeners?.onLevel(0);
    this.#enter("idle");
  }

  /** The patient needn't speak again because the network was gone for a moment. */
  async #detect(
    sample: FormData,
    isLatest: () => boolean,
  ): Promise<DetectedLanguage[] | undefined> {
    do {
      const answer = await this.#means.detectLanguage(sample);
      if (answer.ok) return answer.value;
    } while (isLatest() && (await this.#means.offerAnotherTry()));
    return undefined;
  }

  #enter(phase: LanguageDetectorPhase): void {
    this.#phase = phase;
    this.#listeners?.onPhase(phase);
  }
}
