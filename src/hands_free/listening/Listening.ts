import { Deafness } from "#/platform/conversationAudio/Deafness";
import { BYTES_PER_MS } from "#/platform/pcm/samples";
import type { Clock } from "#/platform/scheduling/clock";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import type { Watched } from "#/platform/Watched";
import type { HandsFreeStopReason } from "../conversationState";
import { Capture } from "./Capture";
import type { HandsFreeAudioAdapter } from "./HandsFreeAudioAdapter";

/** Why nobody is to be heard, with what to say when the device won't go deaf, or stays so. */
const failures = {
  start: ["recording_start_error", "recording_start_error"],
  playback: [
    "automatic_playback_listening_suppression_failed",
    "automatic_playback_listening_resume_failed",
  ],
  interruption: [
    "listening_interruption_suppression_failed",
    "listening_interruption_suppression_release_failed",
  ],
} as const;

interface ListeningMeans {
  clock: Clock;
  audio: HandsFreeAudioAdapter;
  amplitude: Watched<number>;
  /** After so much silence a sentence has ended. */
  getPauseMs(): number;
  /** It counts. */
  onSound(pcm: Uint8Array, isSpeech: boolean): void;
  /** Somebody had to stop in the middle of a sentence. */
  onCutOff(): void;
  /** Something is missing in what was just said. */
  onHole(): void;
  /** Completes when what is said next can be heard. */
  prepare(): Promise<unknown>;
  /** It can't go on. */
  onEnd(reason: HandsFreeStopReason): void;
  onChange(): void;
}

/** What people say, and nothing that the phone says. */
export class Listening {
  readonly deafness: Deafness;
  readonly #capture: Capture;
  /** So many want that nobody is heard. */
  #deafening = 0;
  #isClosed = false;
  readonly #switch = createPromiseQueue();

  constructor(private readonly means: ListeningMeans) {
    this.deafness = new Deafness(means);
    this.#capture = new Capture({
      ...means,
      deafness: this.deafness,
      onChunk: (pcm, level) => {
        const heard = this.deafness.hear(pcm.length / BYTES_PER_MS, level);
        if (heard) means.onSound(pcm, heard.isSpeech);
        return !!heard;
      },
      onInterrupted: (whenBack) => {
        means.onHole();
        void this.hearNobodyWhile("interruption", async () => {
          await whenBack;
          return true;
        });
      },
    });
  }

  isHearing(): boolean {
    return this.#capture.isRunning() && this.deafness.isHearing;
  }

  /** Completes when people are heard, after the cue that says so. Fails without a microphone. */
  start(): Promise<void> {
    return this.hearNobodyWhile("start", async () => {
      if (!this.#isClosed) await this.#capture.start();
      return true;
    });
  }

  /** Takes what was heard until now. */
  close(): Promise<void> {
    this.#isClosed = true;
    return this.#capture.stop();
  }

  /** The hub understands somebody, however softly they speak. */
  noteWords(): void {
    this.#capture.noteWords();
    this.deafness.settle();
  }

  /** What was just said doesn't count, up to the next pause, and has to be said again. */
  breakOff(): void {
    const { deafness } = this;
    if (deafness.isHearing) {
      deafness.begin();
      deafness.end();
    }
    deafness.miss();
  }

  /**
   * Hears nobody while the action runs. Afterwards the cue says that everybody is heard again, if the action wants
   * that, and if it is the last one.
   */
  async hearNobodyWhile(why: keyof typeof failures, action: () => Promise<boolean>): Promise<void> {
    const { audio, amplitude, onCutOff, onEnd, prepare } = this.means;
    this.#deafening += 1;
    amplitude.set(0);
    // Also of a first sound the hub may make a word.
    const isCutOff = this.deafness.isHearing && this.deafness.isSpeaking;
    this.deafness.begin();
    if (isCutOff) onCutOff();
    const [stuck, deaf] = failures[why];
    const isLast = () => this.#deafening === 1 && this.#capture.isRunning();
    try {
      if (!(await this.#apply())) return onEnd(stuck);
      const wantsCue = await action();
      // It says nothing to who is speaking.
      if (wantsCue && isLast() && why !== "start") await this.deafness.whenPause();
      if (isLast()) await prepare();
      if (wantsCue && isLast()) await audio.playResumeListeningCue().catch(() => undefined);
    } finally {
      this.#deafening -= 1;
      if (!(await this.#apply())) onEnd(deaf);
    }
  }

  /** Gives false when the device refuses. */
  #apply(): Promise<boolean> {
    return this.#switch.add(async () => {
      // The device may be another conversation's by now.
      if (this.#isClosed) return true;
      const isDeaf = this.#deafening > 0;
      try {
        await this.means.audio.setOutboundAudioSuppressed(isDeaf);
      } catch {
        return false;
      }
      // Somebody else may want it again by now.
      if (!isDeaf && this.#deafening === 0) this.deafness.end();
      return true;
    });
  }
}
