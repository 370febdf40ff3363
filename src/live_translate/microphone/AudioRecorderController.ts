import { audioCapture } from "#/platform/audioCapture";
import type { AudioCapture, Capture } from "#/platform/audioCapture/types";
import { createAudioSession, type AudioSession } from "#/platform/audioSession/audioSession";
import { files } from "#/platform/files";
import { prepareAudioRecordingStorage, recordingsFolder } from "./recordingStorage";

interface RecorderListeners {
  /** Gets 16 kHz mono 16-bit samples and their loudness, on the scale of `pcmLevel`. */
  onChunk: (pcm: Uint8Array<ArrayBuffer>, level: number) => void;
  /** The device or another part of the app has taken the microphone. */
  onInterrupted?: () => void;
  /** Whether `stop` gives a WAV file. Otherwise nothing that was said is written anywhere. */
  keepsFile?: boolean;
}

/** A finished recording. The caller deletes it with `cleanup`. */
interface AudioRecordingFile {
  filePath: string;
  cleanup: () => Promise<void>;
}

let recordings = 0;

function createAudioRecordingFile(): AudioRecordingFile {
  recordings += 1;
  const filePath = `${recordingsFolder}/${Date.now()}-${recordings}.wav`;
  return {
    filePath,
    cleanup: () =>
      files.remove(filePath).catch(() => {
        // The next start of the app empties the folder.
      }),
  };
}

/** Records for one part of the app. If another part takes the device's audio, the recording is discarded. */
export class AudioRecorderController {
  #isDisposed = false;
  #opening?: AbortController;
  #running?: { capture: Capture; file?: AudioRecordingFile; onInterrupted?: () => void };
  readonly #session: AudioSession;
  readonly #capture: AudioCapture;

  constructor(capture: AudioCapture = audioCapture, createSession = createAudioSession) {
    this.#capture = capture;
    this.#session = createSession(() => {
      this.#running?.onInterrupted?.();
      return this.#discard();
    });
  }

  /** Resolves when the microphone is open. Fails with an `AudioCaptureError`. */
  async start({ onChunk, onInterrupted, keepsFile = false }: RecorderListeners): Promise<void> {
    await this.#session.acquire();
    await this.#session.run(async () => {
      if (keepsFile) await prepareAudioRecordingStorage();
      if (this.#isDisposed) throw new Error("Recorder has been disposed");
      if (this.#running) throw new Error("A microphone recording is already active");
      const file = keepsFile ? createAudioRecordingFile() : undefined;
      this.#opening = new AbortController();
      const capture = await this.#capture.start({
        signal: this.#opening.signal,
        wavPath: file?.filePath,
        onChunk: ({ pcm, level }) => {
          if (!this.#isDisposed && this.#session.isCurrent()) onChunk(pcm, level);
        },
        onInterrupted,
      });
      this.#running = { capture, file, onInterrupted };
    });
    if (!this.#running) throw new Error("Microphone recording was cancelled");
  }

  /** Hands over the last chunk and gives the file, where one is kept. Never fails. */
  async stop(): Promise<AudioRecordingFile | undefined> {
    const stopped = this.#session.run(async () => {
      const running = this.#running;
      if (!running) return undefined;
      try {
        await running.capture.stop();
        return running.file;
      } catch {
        await running.file?.cleanup();
        return undefined;
      } finally {
        this.#running = undefined;
      }
    });
    return stopped;
  }

  /** Ends the recording and deletes its file. Never fails. */
  async cancel(): Promise<void> {
    this.#opening?.abort();
    await this.#session.run(() => this.#discard());
  }

  /** Cancels without waiting, for good: the controller can't start again. */
  dispose(): void {
    this.#isDisposed = true;
    void this.cancel();
  }

  async #discard(): Promise<void> {
    const running = this.#running;
    if (!running) return;
    this.#running = undefined;
    await running.capture.cancel().catch(() => {
      // The recording is dropped in any case.
    });
    await running.file?.cleanup();
  }
}
