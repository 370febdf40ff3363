// How the package's native side talks with JavaScript: from threads of its own, and by numbered listeners.
import { appProcess } from "../machine/modules";

/** As long as a phone's smallest portion of sound takes. */
const TICK_MS = 10;

/** Calls it for as long as the app runs, or until told to stop. */
export function everyTick(run: () => void): () => void {
  const timer = machine.setInterval(run, TICK_MS);
  const stop = () => machine.clearInterval(timer);
  appProcess().onEnd(stop);
  return stop;
}

/** Done by the next thread of a pool: what was begun later may be done earlier. */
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

/** The engine refuses what isn't there. JavaScript's own half has to give every value. */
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

  /** Gives a slot for one listener's number; whoever puts another in it removes the one before. "0" is nobody. */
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
        // The package says no more than this, and goes on.
        console.error("JSError while invoking audio event handler", error);
      }
    }, 1);
  }
}
