import { once } from "./phone";

type Callback = (...args: unknown[]) => void;

/** What an engine has before it reads the app's code. */
const atFirst = once("globals", () => Object.getOwnPropertyDescriptors(globalThis));

/** What former runs left behind in the engine. */
function clearEngine(): void {
  for (const name of Object.getOwnPropertyNames(globalThis))
    if (!(name in atFirst)) Reflect.deleteProperty(globalThis, name);
  for (const [name, described] of Object.entries(atFirst))
    if (described.configurable) Object.defineProperty(globalThis, name, described);
}

/** One run of the app. What is under way when it ends never answers, as when a phone ends a process. */
export class AppProcess {
  isAlive = true;
  /** Timers that are due while they rest. */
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

  /** The engine's timers: numbers, not Node's objects, and gone with the process. */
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

  /** Android runs no timers while another app, or a question of its own, covers this one. */
  set areTimersResting(areResting: boolean) {
    if (areResting === (this.resting !== null)) return;
    const due = this.resting ?? [];
    this.resting = areResting ? [] : null;
    for (const run of due) run();
  }

  private unlessResting(run: () => void): void {
    if (!this.resting) run();
    // However often it would have been due.
    else if (!this.resting.includes(run)) this.resting.push(run);
  }

  /** Lets an answer through only while the process lives. */
  whileAlive = <T>(answer: Promise<T>): Promise<T> =>
    new Promise((resolve, reject) => {
      answer.then(
        (value) => this.isAlive && resolve(value),
        (error) => this.isAlive && reject(error),
      );
    });

  /** What the system takes back: open files, connections, the microphone. */
  onEnd = (release: () => void) => void this.atEnd.push(release);

  end(): void {
    this.isAlive = false;
    for (const stop of this.timers.values()) stop();
    this.timers.clear();
    for (const release of this.atEnd) release();
  }
}
