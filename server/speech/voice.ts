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

/** Languages without a voice, with a similar one whose voice reads them. */
const voiceOf: Record<string, string> = { so: "om" };

/** The thread that speaks. It starts with the first text, and again after a failure. */
export class Voice {
  private worker: Worker | undefined;
  private turn: Promise<unknown> = Promise.resolve();
  private readonly wishes = new Map<number, Wish>();
  private lastId = 0;

  /**
   * Returns a WAV file, or undefined if the language has no voice. Speaks one text at a time: downloading a language
   * requests hundreds at once, and each needs its own memory.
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
