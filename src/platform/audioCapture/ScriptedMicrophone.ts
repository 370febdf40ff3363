import { SAMPLE_RATE } from "#/platform/pcm/samples";
import { createRecording } from "./recording";
import type { AudioCapture, Capture, CaptureOptions } from "./types";

/** A microphone that a test speaks into. */
export class ScriptedMicrophone implements AudioCapture {
  /** How many are held open. */
  open = 0;
  /** Replace it to refuse, or to keep somebody waiting. */
  onStart: () => Promise<void> = async () => {};
  #recording?: ReturnType<typeof createRecording>;
  #options?: CaptureOptions;

  permission = async () => "granted" as const;
  requestPermission = async () => "granted" as const;
  preload = () => {};

  async start(options: CaptureOptions): Promise<Capture> {
    await this.onStart();
    const recording = createRecording(options);
    this.#recording = recording;
    this.#options = options;
    this.open += 1;
    const release = () => {
      this.open -= 1;
    };
    return {
      stop: async () => {
        release();
        await recording.finish();
      },
      cancel: async () => {
        release();
        recording.cancel();
      },
    };
  }

  /** 1 is full scale; speech begins at about 0.01. */
  hear(milliseconds: number, loudness = 0): void {
    const samples = new Float32Array((milliseconds * SAMPLE_RATE) / 1000);
    this.#recording?.push(
      samples.map((_, index) => (index % 2 ? loudness : -loudness)),
      SAMPLE_RATE,
    );
  }

  interrupt(isTaken = false): void {
    this.#options?.onInterrupted?.(isTaken);
  }
}
