import { LIVE_TRANSLATE_INITIAL_SILENCE_TIMEOUT_MS } from "../handsFreeSettings";
import { SPEECH_LEVEL } from "#/platform/pcm/samples";
import { type Clock, orNothingAfter } from "#/platform/scheduling/clock";
import { Watched } from "#/platform/Watched";
import type { AudioUpload } from "../hub/AudioUpload";
import type { HandsFreeAudioAdapter } from "./HandsFreeAudioAdapter";
import type { ListeningGate } from "./ListeningGate";

const FLUSH_MS = 100;
const SILENCE_CHECK_MS = 1000;
/** For this long after the start, loud audio is taken for the press on the button. */
const START_SOUND_MS = 300;
const SHOWN_LEVEL_MS = 120;
const STOP_LIMIT_MS = 1000;
/** Some rooms are never quiet. */
const QUIET_LIMIT_MS = 5000;

interface CaptureMeans {
  clock: Clock;
  audio: Pick<HandsFreeAudioAdapter, "startCapture" | "stopCapture">;
  gate: Pick<ListeningGate, "isOpen" | "isSuppressed">;
  upload: Pick<AudioUpload, "add" | "flush">;
  /** Nobody has said anything since the start. */
  onSilence(): void;
  onInterrupted(whenBack: Promise<void>): void;
  onLost(): void;
}

/** Listens all the time, and hands on what it hears while the gate is open. */
export class Capture {
  /** How loud it is, 0 while nobody is heard. */
  readonly amplitude = new Watched(0);
  /** "ending": what was heard before is still on its way. */
  #phase: "off" | "on" | "ending" = "off";
  #startedAt = 0;
  #lastSoundAt = 0;
  #loudAt = 0;
  #shownAt = 0;
  #stopTimers: (() => void)[] = [];

  constructor(private readonly means: CaptureMeans) {}

  isRunning(): boolean {
    return this.#phase === "on";
  }

  async start(): Promise<void> {
    const { clock, audio, gate, upload, onInterrupted, onLost } = this.means;
    this.#phase = "on";
    await audio.startCapture(
      { onChunk: (pcm, amplitude) => this.#hear(pcm, amplitude), onInterrupted, onLost },
      gate.isSuppressed(),
    );
    // Given up while the device was getting ready.
    if (!this.isRunning()) return;
    // Some browsers ask for the microphone once more, and who reads that isn't silent.
    this.#startedAt = this.#lastSoundAt = clock.now();
    const stopWatchingSilence = clock.every(SILENCE_CHECK_MS, () => this.#checkSilence());
    this.#stopTimers = [clock.every(FLUSH_MS, () => void upload.flush()), stopWatchingSilence];
  }

  /** Takes what was heard until now. After that nothing more is heard, whatever the device makes of it. */
  async stop(): Promise<void> {
    if (this.#phase === "off") return;
    const { clock, audio } = this.means;
    this.#phase = "ending";
    await orNothingAfter(clock, STOP_LIMIT_MS, audio.stopCapture()).catch(() => undefined);
    for (const stop of this.#stopTimers.splice(0)) stop();
    this.#phase = "off";
    this.amplitude.set(0);
  }

  /** The hub understands somebody, however softly they speak. */
  noteWords(): void {
    this.#lastSoundAt = Infinity;
  }

  /** Completes after a pause of this length. */
  async whenQuiet(ms: number): Promise<void> {
    const { clock } = this.means;
    const limit = clock.now() + QUIET_LIMIT_MS;
    this.#loudAt = clock.now();
    while (this.isRunning() && clock.now() < Math.min(limit, this.#loudAt + ms))
      await new Promise<void>((go) => clock.after(FLUSH_MS, go));
  }

  #hear(pcm: Uint8Array, amplitude: number): void {
    const { clock, gate, upload } = this.means;
    if (this.#phase === "off") return;
    const now = clock.now();
    const isLoud = amplitude > SPEECH_LEVEL;
    if (isLoud) this.#loudAt = now;
    if (!gate.isOpen()) return this.amplitude.set(0);
    upload.add(pcm, isLoud);
    if (amplitude === 0 || now - this.#shownAt >= SHOWN_LEVEL_MS) {
      this.amplitude.set(amplitude);
      this.#shownAt = now;
    }
    // Who has spoken once may think for as long as they like.
    if (isLoud) this.#lastSoundAt = now - this.#startedAt > START_SOUND_MS ? Infinity : now;
  }

  #checkSilence(): void {
    const now = this.means.clock.now();
    // Who listens to a translation isn't silent.
    if (!this.means.gate.isOpen()) this.#lastSoundAt = Math.max(this.#lastSoundAt, now);
    const silence = now - this.#lastSoundAt;
    if (silence > LIVE_TRANSLATE_INITIAL_SILENCE_TIMEOUT_MS) this.means.onSilence();
  }
}
