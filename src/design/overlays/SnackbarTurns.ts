import type { SnackbarMessage, SnackbarState } from "#/core/state/snackbarSection";

export const FADE_IN_MS = 300;
export const SHOWN_MS = 4000;
export const FADE_OUT_MS = 150;

export type SnackbarPhase = "idle" | "fadingIn" | "shown" | "fadingOut";
export interface SnackbarTurn {
  phase: SnackbarPhase;
  current?: SnackbarMessage;
}

/** Shows notices one at a time; a newer one cuts the shown one short. */
export class SnackbarTurns {
  #turn: SnackbarTurn = { phase: "idle" };
  #queue: { id: string; message: SnackbarMessage }[] = [];
  /** Taken, but perhaps still in the section that we were last told of. */
  #taken = new Set<string>();
  #timer?: ReturnType<typeof setTimeout>;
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
      if (!isKnown) this.#queue.push({ id, message });
    }
    this.#goOn();
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#queue = [];
    this.#turn = { phase: "idle" };
  }

  #goOn(): void {
    const { phase } = this.#turn;
    if (phase === "fadingOut" || this.#queue.length === 0) return;
    if (phase !== "idle") return this.#hide();
    const next = this.#queue.shift()!;
    this.#taken.add(next.id);
    this.#enter({ phase: "fadingIn", current: next.message }, FADE_IN_MS, () =>
      this.#enter({ phase: "shown", current: next.message }, SHOWN_MS, () => this.#hide()),
    );
    this.#onTaken(next.id);
    this.#goOn();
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
