import { BYTES_PER_MS } from "#/platform/pcm/samples";
import type { Clock } from "#/platform/scheduling/clock";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import type { Watched } from "#/platform/Watched";
import type { HandsFreeStopReason } from "../conversationState";
import { Capture } from "./Capture";
import type { HandsFreeAudioAdapter } from "./HandsFreeAudioAdapter";
import { SpeechMeter } from "./SpeechMeter";

/** Who is loud so shortly before people are heard again may go on with their sentence: "No, it hurts." */
const JUST_BEFORE_MS = 400;
/** By then the hub has told the first word of whoever was speaking. */
const DOUBT_MS = 1000;

interface ListeningMeans {
  clock: Clock;
  audio: HandsFreeAudioAdapter;
  amplitude: Watched<number>;
  onSound(pcm: Uint8Array, isSpeech: boolean): void;
  /** The hub is writing down a sentence that isn't finished. */
  isWriting(): boolean;
  /** Somebody had to stop in the middle of it, or else may have: it was loud. */
  onCutOff(isSure: boolean): void;
  /** Something that was said just now is missing. */
  onHole(): void;
  /** Completes when what is said next can be heard. */
  prepare(): Promise<unknown>;
  /** It can't go on. */
  onEnd(reason: HandsFreeStopReason): void;
  onChange(): void;
}

/** What people say, and nothing that the phone says. */
export class Listening {
  readonly meter = new SpeechMeter();
  /** Somebody has to say something again. Holds until the next words. */
  isMissed = false;
  readonly #capture: Capture;
  /** So many want that nobody is heard. */
  #muting = 0;
  #isMuted = true;
  /** So many sound. */
  #cues = 0;
  /** Somebody was loud when people began to be heard: the hub's next words may be half a sentence. */
  #doubtUntil = -Infinity;
  #isClosed = false;
  readonly #switch = createPromiseQueue();

  constructor(private readonly means: ListeningMeans) {
    this.#capture = new Capture({
      ...means,
      isHearing: () => !this.#isMuted,
      isCueing: () => this.#cues > 0,
      onChunk: (pcm, level) => this.#hear(pcm, level),
      onOverheard: (ms, level) => void this.meter.overhear(ms, level),
      onInterrupted: (whenBack) => {
        means.onHole();
        void this.hearNobodyWhile(async () => {
          await whenBack;
          return true;
        });
      },
    });
  }

  isHearing(): boolean {
    return this.#capture.isRunning() && !this.#isMuted;
  }

  /** What the hub tells now may have begun while nobody was heard. */
  isInDoubt(): boolean {
    return this.means.clock.now() < this.#doubtUntil;
  }

  /** Completes when people are heard, after the cue that says so. Fails without a microphone. */
  start(): Promise<void> {
    return this.hearNobodyWhile(async () => {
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
    this.tellMissed(false);
  }

  tellMissed(isMissed: boolean): void {
    if (this.isMissed === isMissed) return;
    this.isMissed = isMissed;
    this.means.onChange();
  }

  /** Hears nobody while the action runs. The last one gives the cue, if it wants: everybody is heard again. */
  async hearNobodyWhile(action: () => Promise<boolean>): Promise<void> {
    const { amplitude, isWriting, onCutOff, onEnd, onChange, prepare } = this.means;
    this.#muting += 1;
    amplitude.set(0);
    if (!this.#isMuted) {
      this.#isMuted = true;
      if (isWriting() || this.meter.isLoud) onCutOff(isWriting());
      onChange();
    }
    let wantsCue = false;
    try {
      if (!(await this.#apply())) return onEnd("automatic_playback_listening_suppression_failed");
      wantsCue = await action();
      if (this.#muting === 1 && this.#capture.isRunning()) await prepare();
    } finally {
      this.#muting -= 1;
      if (!(await this.#apply())) onEnd("automatic_playback_listening_resume_failed");
    }
    if (wantsCue) await this.#playCue();
  }

  /** People are heard beside it: they answer a question within a third of a second. */
  async #playCue(): Promise<void> {
    if (!this.isHearing()) return;
    this.#cues += 1;
    await this.means.audio.playResumeListeningCue().catch(() => undefined);
    this.#cues -= 1;
  }

  #hear(pcm: Uint8Array, level: number): boolean {
    if (this.#isMuted) return false;
    const ms = pcm.length / BYTES_PER_MS;
    // The cue and its echo are nobody's words.
    const isSpeech = this.#cues === 0 && this.meter.hear(ms, level);
    this.means.onSound(pcm, isSpeech);
    return true;
  }

  /** Gives false when the device refuses. */
  #apply(): Promise<boolean> {
    return this.#switch.add(async () => {
      // The device may be another conversation's by now.
      if (this.#isClosed) return true;
      const isMuted = this.#muting > 0;
      try {
        await this.means.audio.setOutboundAudioSuppressed(isMuted);
      } catch {
        return false;
      }
      // Somebody else may want it again by now.
      if (!isMuted && this.#muting === 0 && this.#isMuted) {
        this.#isMuted = false;
        const isDoubtful = this.meter.quietMs < JUST_BEFORE_MS;
        this.#doubtUntil = isDoubtful ? this.means.clock.now() + DOUBT_MS : -Infinity;
        this.means.onChange();
      }
      return true;
    });
  }
}
