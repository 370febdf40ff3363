import { once } from "./phone";

type Callback = (...args: unknown[]) => void;

/** The global names of an engine before it loads the app. */
const atFirst = once("globals", () => Object.getOwnPropertyDescriptors(globalThis));

/** Removes the global names that former processes have added. */
function clearEngine(): void {
  for (const name of Object.getOwnPropertyNames(globalThis))
    if (!(name in atFirst)) Reflect.deleteProperty(globalThis, name);
  for (const [name, described] of Object.entries(atFirst))
    if (described.configurable) Object.defineProperty(globalThis, name, described);
}

/** One process of the app. Calls that are running when it ends never return, as on a phone. */
export class AppProcess {
  isAlive = true;
  /** Timers that became due while timers are paused. Null while they run. */
  private resting: (() => void)[] | null = null;
  private readonly timers = new Map<number, () => void>();
  private readonly atEnd: (() => void)[] = [];
  private lastTimer = 0;

  constructor() {
    clearEngine();
    Object.assign(globalThis, this.timing);
  }

  private startTimer(
    start: (run: () => void) => () => void,
    callback: Callback,
    args: unknown[],
    once: boolean,
  ) {
    const id = ++this.lastTimer;
    if (!this.isAlive) return id;
    const run = () => {
      if (!this.timers.has(id)) return;
      if (once) this.timers.delete(id);
      callback(...args);
    };
    const stop = start(run);
    this.timers.set(id, stop);
    return id;
  }

  private readonly stopTimer = (id?: unknown) => {
    this.timers.get(id as number)?.();
    this.timers.delete(id as number);
  };

  /** The engine's timers. They have numbers instead of Node's objects, and end with the process. */
  private readonly timing = {
    setTimeout: (callback: Callback, ms?: number, ...args: unknown[]) =>
      this.startTimer(
        (run) => {
          const timer = machine.setTimeout(() => this.unlessResting(run), ms);
          return () => machine.clearTimeout(timer);
        },
        callback,
        args,
        true,
      ),
    setInterval: (callback: Callback, ms?: number, ...args: unknown[]) =>
      this.startTimer(
        (run) => {
          const timer = machine.setInterval(() => this.unlessResting(run), ms);
          return () => machine.clearInterval(timer);
        },
        callback,
        args,
        false,
      ),
    setImmediate: (callback: Callback, ...args: unknown[]) =>
      this.startTimer(
        (run) => {
          const timer = machine.setImmediate(run);
          return () => machine.clearImmediate(timer);
        },
        callback,
        args,
        true,
      ),
    requestAnimationFrame: (callback: (now: number) => void) =>
      this.timing.setTimeout(() => callback(performance.now()), 1000 / 60),
    cancelAnimationFrame: this.stopTimer,
    clearTimeout: this.stopTimer,
    clearInterval: this.stopTimer,
    clearImmediate: this.stopTimer,
  };

  /** Android pauses an app's timers while another app or a system dialog covers it. */
  set areTimersResting(areResting: boolean) {
    if (areResting === (this.resting !== null)) return;
    const due = this.resting ?? [];
    this.resting = areResting ? [] : null;
    for (const run of due) run();
  }

  private unlessResting(run: () => void): void {
    if (!this.resting) run();
    // Only once, however often it was due.
    else if (!this.resting.includes(run)) this.resting.push(run);
  }

  /** Passes a result on only while the process is alive. */
  whileAlive = <T>(answer: Promise<T>): Promise<T> =>
    new Promise((resolve, reject) => {
      answer.then(
        (value) => this.isAlive && resolve(value),
        (error) => this.isAlive && reject(error),
      );
    });

  /** Registers what the system releases when the process ends: open files, connections, the microphone. */
  onEnd = (release: () => void) => void this.atEnd.push(release);

  end(): void {
    this.isAlive = false;
    for (const stop of this.timers.values()) stop();
    this.timers.clear();
    for (const release of this.atEnd) release();
  }
}
