import type { SnackbarMessage, SnackbarState } from "#/state/snackbarSection";

export const FADE_IN_MS = 300;
const SHOWN_MS = 4000;
/** How long a notice stays while others wait: long enough to be read. */
const SHOWN_BRIEFLY_MS = 1500;
export const FADE_OUT_MS = 150;

type SnackbarPhase = "idle" | "fadingIn" | "shown" | "fadingOut";
export interface SnackbarTurn {
  phase: SnackbarPhase;
  current?: SnackbarMessage;
}

/**
 * Shows notices one at a time. A waiting notice shortens the time of the one shown. None is skipped, except that
 * the same text doesn't wait twice.
 */
export class SnackbarTurns {
  #turn: SnackbarTurn = { phase: "idle" };
  #queue: { id: string; message: SnackbarMessage }[] = [];
  /** Taken, but perhaps still in the section that we were last told of. */
  #taken = new Set<string>();
  #timer?: ReturnType<typeof setTimeout>;
  #shownAt = 0;
  readonly #onTurn: (turn: SnackbarTurn) => void;
  readonly #onTaken: (id: string) => void;

  constructor(onTurn: (turn: SnackbarTurn) => void, onTaken: (id: string) => void) {
    this.#onTurn = onTurn;
    this.#onTaken = onTaken;
  }

  add(messages: SnackbarState): void {
    for (const id of this.#taken) if (!(id in messages)) this.#taken.delete(id);
    for (const [id, message] of Object.entries(messages)) {
      const isKnown = this.#taken.has(id) || this.#queue.some((queued) => queued.id === id);
      if (isKnown) continue;
      if (this.#queue.at(-1)?.message.message === message.message) this.#take(id);
      else this.#queue.push({ id, message });
    }
    this.#goOn();
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#queue = [];
    this.#turn = { phase: "idle" };
  }

  #goOn(): void {
    const next = this.#queue[0];
    if (!next) return;
    if (this.#turn.phase === "shown") return this.#stay(this.#turn.current);
    if (this.#turn.phase !== "idle") return;
    this.#queue.shift();
    this.#enter({ phase: "fadingIn", current: next.message }, FADE_IN_MS, () => {
      this.#shownAt = Date.now();
      this.#stay(next.message);
    });
    this.#take(next.id);
  }

  #take(id: string): void {
    this.#taken.add(id);
    this.#onTaken(id);
  }

  #stay(current: SnackbarMessage | undefined): void {
    const until = this.#shownAt + (this.#queue.length > 0 ? SHOWN_BRIEFLY_MS : SHOWN_MS);
    this.#enter({ phase: "shown", current }, Math.max(0, until - Date.now()), () => this.#hide());
  }

  #hide(): void {
    this.#enter({ phase: "fadingOut", current: this.#turn.current }, FADE_OUT_MS, () => {
      this.#turn = { phase: "idle" };
      this.#onTurn(this.#turn);
      this.#goOn();
    });
  }

  #enter(turn: SnackbarTurn, durationMs: number, then: () => void): void {
    clearTimeout(this.#timer);
    this.#turn = turn;
    this.#timer = setTimeout(then, durationMs);
    this.#onTurn(turn);
  }
}
