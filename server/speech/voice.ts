import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { Worker } from "node:worker_threads";
import type { Culture } from "../../src/services/records";

interface Answer {
  id: number;
  wav?: Uint8Array | null;
  error?: string;
}
interface Wish {
  resolve(wav: Buffer | undefined): void;
  reject(error: Error): void;
}

const longest = 60_000;

/** A language without a voice of its own is read by that of a near one. */
const voiceOf: Record<string, string> = { so: "om" };

/** The speaking thread: begun at the first text, begun anew when it broke. */
export class Voice {
  private worker: Worker | undefined;
  private turn: Promise<unknown> = Promise.resolve();
  private readonly wishes = new Map<number, Wish>();
  private lastId = 0;

  /**
   * A WAV file, or undefined when the language has no voice. One text after the other: hundreds are asked for at
   * once when a language is downloaded, and each needs memory of its own while it is spoken.
   */
  speak(text: string, culture: Culture): Promise<Buffer | undefined> {
    const spoken = this.turn.then(() => this.say(text, culture));
    this.turn = spoken.catch(() => {});
    return spoken;
  }

  private say(text: string, culture: Culture): Promise<Buffer | undefined> {
    const worker = (this.worker ??= this.begin());
    const code = culture.toLowerCase();
    const language = code.split("-")[0] ?? code;
    const voices = [...new Set([code, voiceOf[language] ?? language])];
    const id = ++this.lastId;
    return new Promise<Buffer | undefined>((resolve, reject) => {
      const late = setTimeout(() => this.end(worker, new Error("Speaking took too long")), longest);
      const settle = () => {
        clearTimeout(late);
        if (this.wishes.size === 0) worker.unref();
      };
      this.wishes.set(id, {
        resolve: (wav) => {
          settle();
          resolve(wav);
        },
        reject: (error) => {
          settle();
          reject(error);
        },
      });
      worker.ref();
      worker.postMessage({ id, text, voices });
    });
  }

  private begin(): Worker {
    const worker = new Worker(join(dirname(fileURLToPath(import.meta.url)), "voiceWorker.mjs"), {
      execArgv: [],
    });
    worker.on("message", ({ id, wav, error }: Answer) => {
      const wish = this.wishes.get(id);
      this.wishes.delete(id);
      if (error === undefined) wish?.resolve(wav ? Buffer.from(wav) : undefined);
      else wish?.reject(new Error(error));
    });
    worker.on("error", (error) =>
      this.end(worker, error instanceof Error ? error : new Error(String(error))),
    );
    worker.on("exit", () => this.end(worker, new Error("The voice has ended")));
    return worker;
  }

  private end(worker: Worker, error: Error): void {
    if (this.worker !== worker) return;
    this.worker = undefined;
    void worker.terminate();
    const wishes = [...this.wishes.values()];
    this.wishes.clear();
    for (const wish of wishes) wish.reject(error);
  }
}
