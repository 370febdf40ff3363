import { LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD } from "#/platform/pcm/samples";
import { type Clock, orNothingAfter } from "#/platform/scheduling/clock";
import type { Watched } from "#/platform/Watched";
import type { HandsFreeStopReason } from "../conversationState";
import { LIVE_TRANSLATE_INITIAL_SILENCE_TIMEOUT_MS } from "../handsFreeSettings";
import type { HandsFreeAudioAdapter } from "../HandsFreeAudioAdapter";

const SILENCE_CHECK_MS = 1000;
/** For this long after the start, a loud sound counts as the press on the button. */
const START_SOUND_MS = 300;
const SHOWN_LEVEL_MS = 120;
const STOP_LIMIT_MS = 1000;

interface CaptureMeans {
  clock: Clock;
  audio: Pick<HandsFreeAudioAdapter, "startCapture" | "stopCapture">;
  /** The loudness that the button shows, 0 while the microphone is muted. */
  amplitude: Watched<number>;
  isHearing(): boolean;
  onOverheard(ms: number, level: number): void;
  onChunk(pcm: Uint8Array, level: number): void;
  onInterrupted(whenBack: Promise<void>): void;
  onEnd(reason: HandsFreeStopReason): void;
}

/** The microphone of a conversation, from its start to its end. Ends a conversation in which nothing is said. */
export class Capture {
  /** "ending": the last sound is still to come. */
  #phase: "off" | "on" | "ending" = "off";
  #startedAt = 0;
  /** Infinity after the first speech: later pauses may have any length. */
  #lastSoundAt = 0;
  #shownAt = 0;
  #stopWatchingSilence = () => {};

  constructor(private readonly means: CaptureMeans) {}

  isRunning(): boolean {
    return this.#phase === "on";
  }

  async start(): Promise<void> {
    const { clock, audio, isHearing, onChunk, onOverheard, onInterrupted, onEnd } = this.means;
    this.#phase = "on";
    await audio.startCapture({
      onChunk: (pcm, level) => {
        if (this.#phase !== "off") onChunk(pcm, level);
      },
      onOverheard,
      onInterrupted,
      onLost: () => onEnd("recording_interrupted"),
    });
    // The conversation was stopped while the microphone opened.
    if (!this.isRunning()) return;
    // Some browsers ask for the microphone once more. That time doesn't count as silence.
    this.#startedAt = this.#lastSoundAt = clock.now();
    this.#stopWatchingSilence = clock.every(SILENCE_CHECK_MS, () => {
      // Nor does the time in which the phone speaks.
      if (!isHearing()) this.#lastSoundAt = Math.max(this.#lastSoundAt, clock.now());
      if (clock.now() - this.#lastSoundAt > LIVE_TRANSLATE_INITIAL_SILENCE_TIMEOUT_MS)
        onEnd("initial_silence_timeout");
    });
  }

  /** Closes the microphone, and takes no more sound even if the device fails to close it. */
  async stop(): Promise<void> {
    if (this.#phase === "off") return;
    const { clock, audio, amplitude } = this.means;
    this.#phase = "ending";
    await orNothingAfter(clock, STOP_LIMIT_MS, audio.stopCapture()).catch(() => undefined);
    this.#stopWatchingSilence();
    this.#phase = "off";
    amplitude.set(0);
  }

  showLevel(level: number): void {
    const { clock, amplitude } = this.means;
    if (level > 0 && clock.now() - this.#shownAt < SHOWN_LEVEL_MS) return;
    amplitude.set(level);
    this.#shownAt = clock.now();
  }

  /** Loud sound counts as speech. */
  noteLevel(level: number): void {
    if (level <= LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD) return;
    const now = this.means.clock.now();
    if (now - this.#startedAt > START_SOUND_MS) this.noteSpeech();
    else this.#lastSoundAt = now;
  }

  noteSpeech(): void {
    this.#lastSoundAt = Infinity;
  }
}
