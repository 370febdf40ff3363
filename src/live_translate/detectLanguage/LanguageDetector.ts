import type { Answer } from "#/services/askBackend";
import { createLatestOnly } from "#/state/latestOnly";
import { Watched } from "#/platform/Watched";
import type { AudioRecorderController } from "../microphone/AudioRecorderController";
import { RecordingQuestion } from "../microphone/RecordingQuestion";
import type { DetectedLanguage } from "./detectionResult";

export const SAMPLE_MS = 6000;
/** Shorter samples are discarded. */
const SHORTEST_SAMPLE_MS = 2000;

interface LanguageDetectorState {
  phase: "idle" | "starting" | "recording" | "loading";
  /** The result of the last sample. The next one clears it. */
  detected?: DetectedLanguage[];
}

interface LanguageDetectorMeans {
  requestPermission: () => Promise<boolean>;
  createRecorder: () => AudioRecorderController;
  buildLanguageDetectionFormData: (filePath: string) => Promise<FormData>;
  detectLanguage: (sample: FormData) => Promise<Answer<DetectedLanguage[]>>;
  playStartCue: () => void;
  playStopCue: (kind: "stop-good" | "stop-bad") => void;
  tellRefusal: (error: unknown) => void;
  tellFailure: () => void;
  offerAnotherTry: () => Promise<boolean>;
}

/** Records a few seconds of speech and asks the backend which languages it may be. */
export class LanguageDetector {
  readonly state = new Watched<LanguageDetectorState>({ phase: "idle" });
  /** Loudness of the microphone; 0 when it is closed. */
  readonly level = new Watched(0);
  #recorder?: AudioRecorderController;
  #startedAt = 0;
  #end?: ReturnType<typeof setTimeout>;
  readonly #runs = createLatestOnly();
  readonly #means: LanguageDetectorMeans;

  constructor(means: LanguageDetectorMeans) {
    this.#means = means;
  }

  async start(): Promise<void> {
    if (this.state.get().phase !== "idle") return;
    const isLatest = this.#runs.begin();
    this.state.set({ phase: "starting" });
    const isAllowed = await this.#means.requestPermission();
    if (!isLatest()) return;
    if (!isAllowed) return this.#enter("idle");
    const recorder = this.#means.createRecorder();
    this.#recorder = recorder;
    try {
      await recorder.start({
        onChunk: (_pcm, level) => this.level.set(level),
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

  /** Ends the recording, and sends it if it is long enough. */
  async stop(): Promise<void> {
    const recorder = this.#recorder;
    if (this.state.get().phase !== "recording" || !recorder) return;
    if (Date.now() - this.#startedAt < SHORTEST_SAMPLE_MS) {
      this.abandon();
      this.#means.playStopCue("stop-bad");
      return;
    }
    const isLatest = this.#runs.begin();
    clearTimeout(this.#end);
    this.#enter("loading");
    const file = await recorder.stop();
    this.level.set(0);
    if (isLatest()) this.#means.playStopCue("stop-good");
    // Read once, before the upload: another tab may clear the folder before the user tries again.
    const sample =
      file &&
      (await this.#means.buildLanguageDetectionFormData(file.filePath).catch(() => undefined));
    const languages = sample && (await this.#detect(sample, isLatest));
    void file?.cleanup();
    if (!isLatest()) return;
    if (!sample) this.#means.tellFailure();
    this.#recorder = undefined;
    this.state.set({ phase: "idle", detected: languages });
  }

  /** Stops listening when the app goes to the background. A sample that is already being sent goes on. */
  putAside(): void {
    if (this.#recorder && this.state.get().phase !== "loading") this.abandon();
  }

  /** Cancels the recording or the request. */
  abandon(): void {
    this.#runs.cancel();
    clearTimeout(this.#end);
    this.#recorder?.dispose();
    this.#recorder = undefined;
    this.level.set(0);
    this.#enter("idle");
  }

  /** After a failure the same sample can be sent again, so that the patient needn't repeat it. */
  async #detect(
    sample: FormData,
    isLatest: () => boolean,
  ): Promise<DetectedLanguage[] | undefined> {
    const question = new RecordingQuestion(() => this.#means.detectLanguage(sample));
    do {
      const answer = await question.ask();
      if (answer?.ok) return answer.value;
    } while (isLatest() && (await this.#means.offerAnotherTry()));
    return undefined;
  }

  #enter(phase: LanguageDetectorState["phase"]): void {
    this.state.set({ ...this.state.get(), phase });
  }
}
