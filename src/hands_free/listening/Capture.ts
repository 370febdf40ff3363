import { LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD } from "#/platform/pcm/samples";
import { type Clock, orNothingAfter } from "#/platform/scheduling/clock";
import type { Watched } from "#/platform/Watched";
import type { HandsFreeStopReason } from "../conversationState";
import { LIVE_TRANSLATE_INITIAL_SILENCE_TIMEOUT_MS } from "../handsFreeSettings";
import type { HandsFreeAudioAdapter } from "./HandsFreeAudioAdapter";

const SILENCE_CHECK_MS = 1000;
/** For this long after the start, loud audio is taken for the press on the button. */
const START_SOUND_MS = 300;
const SHOWN_LEVEL_MS = 120;
const STOP_LIMIT_MS = 1000;

interface CaptureMeans {
  clock: Clock;
  audio: Pick<HandsFreeAudioAdapter, "startCapture" | "stopCapture">;
  /** How loud it is, 0 while nobody is heard. */
  amplitude: Watched<number>;
  isHearing(): boolean;
  /** The cue or its echo may be what is heard. */
  isCueing(): boolean;
  onOverheard(ms: number, level: number): void;
  /** Gives whether it counts. */
  onChunk(pcm: Uint8Array, level: number): boolean;
  onInterrupted(whenBack: Promise<void>): void;
  onEnd(reason: HandsFreeStopReason): void;
}

/** The microphone, open all the time. */
export class Capture {
  /** "ending": what was heard before is still on its way. */
  #phase: "off" | "on" | "ending" = "off";
  #startedAt = 0;
  /** Who has spoken once may think for as long as they like. */
  #lastSoundAt = 0;
  #shownAt = 0;
  #stopWatchingSilence = () => {};

  constructor(private readonly means: CaptureMeans) {}

  isRunning(): boolean {
    return this.#phase === "on";
  }

  async start(): Promise<void> {
    const { clock, audio, isHearing, onOverheard, onInterrupted, onEnd } = this.means;
    this.#phase = "on";
    await audio.startCapture({
      onChunk: (pcm, level) => this.#hear(pcm, level),
      onOverheard,
      onInterrupted,
      onLost: () => onEnd("recording_interrupted"),
    });
    // Given up while the device was getting ready.
    if (!this.isRunning()) return;
    // Some browsers ask for the microphone once more, and who reads that isn't silent.
    this.#startedAt = this.#lastSoundAt = clock.now();
    this.#stopWatchingSilence = clock.every(SILENCE_CHECK_MS, () => {
      // Who listens to a translation isn't silent.
      if (!isHearing()) this.#lastSoundAt = Math.max(this.#lastSoundAt, clock.now());
      if (clock.now() - this.#lastSoundAt > LIVE_TRANSLATE_INITIAL_SILENCE_TIMEOUT_MS)
        onEnd("initial_silence_timeout");
    });
  }

  /** After that nothing more is heard, whatever the device makes of it. */
  async stop(): Promise<void> {
    if (this.#phase === "off") return;
    const { clock, audio, amplitude } = this.means;
    this.#phase = "ending";
    await orNothingAfter(clock, STOP_LIMIT_MS, audio.stopCapture()).catch(() => undefined);
    this.#stopWatchingSilence();
    this.#phase = "off";
    amplitude.set(0);
  }

  noteWords(): void {
    this.#lastSoundAt = Infinity;
  }

  #hear(pcm: Uint8Array, level: number): void {
    const { clock, amplitude, onChunk, isCueing } = this.means;
    if (this.#phase === "off") return;
    if (!onChunk(pcm, level)) return amplitude.set(0);
    const now = clock.now();
    if (level === 0 || now - this.#shownAt >= SHOWN_LEVEL_MS) {
      amplitude.set(level);
      this.#shownAt = now;
    }
    if (level > LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD && !isCueing())
      this.#lastSoundAt = now - this.#startedAt > START_SOUND_MS ? Infinity : now;
  }
}
