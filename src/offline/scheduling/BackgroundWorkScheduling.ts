import { cancelledOnDevice } from "../contract/LinguisticExecutionError";

type Kind = "synthesis" | "diarization";

interface Job {
  kind: Kind;
  start(): void;
  cancel(): void;
}

/**
 * Delays heavy work while speech is being recognised or waits for recognition. Then it runs one job at a time, speech
 * output first.
 */
export class BackgroundWorkScheduling {
  readonly #signal: AbortSignal;
  #waiting: Job[] = [];
  #audioMs = 0;
  #transcriptions = 0;
  #isRunning = false;
  #isStopped = false;

  /** Stops when the signal is aborted. */
  constructor(signal: AbortSignal) {
    this.#signal = signal;
    signal.addEventListener("abort", this.dispose);
    if (signal.aborted) this.dispose();
  }

  acceptedAudio(milliseconds: number): void {
    this.#audioMs += milliseconds;
  }

  completedAudio(milliseconds: number): void {
    this.#audioMs = Math.max(0, this.#audioMs - milliseconds);
    this.#startNext();
  }

  /** Returns a function that marks the end of the transcription. */
  beginTranscription(): () => void {
    this.#transcriptions += 1;
    let hasEnded = false;
    return () => {
      if (hasEnded) return;
      hasEnded = true;
      this.#transcriptions -= 1;
      this.#startNext();
    };
  }

  /** The signal cancels work that is waiting. Once started, `work` has to handle the signal itself. */
  run<T>(kind: Kind, work: () => Promise<T>, signal: AbortSignal): Promise<T> {
    return new Promise((resolve, reject) => {
      const cancel = () => {
        signal.removeEventListener("abort", cancel);
        this.#waiting = this.#waiting.filter((other) => other !== job);
        reject(cancelledOnDevice());
      };
      const start = () => {
        signal.removeEventListener("abort", cancel);
        resolve(this.#runNow(work, signal));
      };
      const job: Job = { kind, start, cancel };
      if (this.#isStopped || signal.aborted) return cancel();
      signal.addEventListener("abort", cancel);
      this.#waiting.push(job);
      this.#startNext();
    });
  }

  dispose = (): void => {
    this.#isStopped = true;
    this.#signal.removeEventListener("abort", this.dispose);
    for (const { cancel } of this.#waiting) cancel();
  };

  #startNext(): void {
    if (this.#isStopped || this.#isRunning || this.#transcriptions > 0 || this.#audioMs > 0) return;
    const job = this.#waiting.find(({ kind }) => kind === "synthesis") ?? this.#waiting[0];
    if (!job) return;
    this.#waiting = this.#waiting.filter((other) => other !== job);
    this.#isRunning = true;
    job.start();
  }

  async #runNow<T>(work: () => Promise<T>, signal: AbortSignal): Promise<T> {
    try {
      // Lets the caller continue first, which may cancel the work at once.
      await Promise.resolve();
      if (this.#isStopped || signal.aborted) throw cancelledOnDevice();
      return await work();
    } finally {
      this.#isRunning = false;
      this.#startNext();
    }
  }
}
