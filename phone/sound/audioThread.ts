// How the package's native code calls JavaScript: from threads of its own, with numbered listeners.
import { appProcess } from "../machine/modules";

/** The duration of the smallest buffer that a phone plays. */
const TICK_MS = 10;

/** Calls `run` at each tick until the app ends or the returned function is called. */
export function everyTick(run: () => void): () => void {
  const timer = machine.setInterval(run, TICK_MS);
  const stop = () => machine.clearInterval(timer);
  appProcess().onEnd(stop);
  return stop;
}

/** Runs `work` on a thread of a pool. A later call may finish earlier. */
export function onThread<Result>(wakeMs: number, work: () => Result): Promise<Result> {
  const done = new Promise<Result>((resolve, reject) => {
    machine.setTimeout(() => {
      try {
        resolve(work());
      } catch (error) {
        reject(error);
      }
    }, wakeMs);
  });
  return appProcess().whileAlive(done);
}

type Listener = (event: object) => void;

/** The engine rejects missing values, so the package's JavaScript has to pass all of them. */
export function number(value: unknown): number {
  if (typeof value !== "number") throw new Error(`Value is ${String(value)}, expected a number`);
  return value;
}

export class EventHandlers {
  readonly #listeners = new Map<string, Listener>();
  #last = 0;

  readonly emitter = {
    addAudioEventListener: (name: string, listener: Listener): string => {
      const id = String(++this.#last);
      this.#listeners.set(`${name} ${id}`, listener);
      return id;
    },
    removeAudioEventListener: (name: string, id: string): void => {
      this.#listeners.delete(`${name} ${id}`);
    },
  };

  /** Creates a slot for one listener's id. Assigning another id removes the former listener. "0" means none. */
  slot(name: string) {
    let current = "0";
    return {
      assign: (id: string) => {
        if (id !== current) this.#listeners.delete(`${name} ${current}`);
        current = id;
      },
      dispatch: (event: object) => this.#call(`${name} ${current}`, event),
    };
  }

  broadcast(name: string, event: object): void {
    for (const key of this.#listeners.keys())
      if (key.startsWith(`${name} `)) this.#call(key, event);
  }

  #call(key: string, event: object): void {
    const process = appProcess();
    machine.setTimeout(() => {
      if (!process.isAlive) return;
      try {
        this.#listeners.get(key)?.(event);
      } catch (error) {
        // The package only logs this and continues.
        console.error("JSError while invoking audio event handler", error);
      }
    }, 1);
  }
}
