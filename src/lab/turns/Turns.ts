/** The turns of the conversation, each with its start in the session's audio and how far it is. */
export class Turns {
  /** The turn to which new speech or text belongs. */
  current = "";
  #interaction = 0;
  #count = 0;
  /** Sorted by `offsetMs`. */
  #boundaries: { turnId: string; offsetMs: number }[] = [];
  /** Turns that take no further speech. */
  readonly #ended = new Set<string>();
  /** Turns whose texts are complete. */
  readonly #settled = new Set<string>();
  readonly #cutOff = new Set<string>();
  /** Turns whose playback was interrupted. */
  readonly #interrupted = new Set<string>();

  /** Starts an interaction. Its number is part of its turns' ids. */
  reset(interaction: number): void {
    this.#interaction = interaction;
    this.#boundaries = [];
    this.#settled.clear();
    this.#cutOff.clear();
    this.#interrupted.clear();
    this.begin(0);
  }

  begin(offsetMs: number): void {
    this.current = this.#add(offsetMs);
  }

  /** Starts a turn for another speaker at this place in the audio. */
  split(turnId: string, offsetMs: number): string {
    this.end(turnId);
    const next = this.#add(offsetMs);
    if (turnId === this.current) this.current = next;
    return next;
  }

  at(offsetMs: number): string {
    return (
      this.#boundaries.filter((boundary) => boundary.offsetMs <= offsetMs).at(-1)?.turnId ??
      this.current
    );
  }

  end(turnId: string): void {
    this.#ended.add(turnId);
  }
  hasEnded(turnId: string): boolean {
    return this.#ended.has(turnId);
  }

  /** The texts of all turns so far are complete. */
  settle(): void {
    for (const { turnId } of this.#boundaries) this.#settled.add(turnId);
  }
  isSettled(turnId: string): boolean {
    return this.#settled.has(turnId);
  }

  /** The phone spoke before the sentence was complete. Further texts of this turn are ignored. */
  cutOff(turnId: string): void {
    this.#cutOff.add(turnId);
  }
  isCutOff(turnId: string): boolean {
    return this.#cutOff.has(turnId);
  }

  interrupt(turnId: string): void {
    this.#interrupted.add(turnId);
  }
  isInterrupted(turnId: string): boolean {
    return this.#interrupted.has(turnId);
  }

  /** Whether the turn belongs to the current interaction. */
  isCurrent(turnId: string): boolean {
    return turnId.startsWith(`${this.#interaction}:`);
  }

  #add(offsetMs: number): string {
    this.#count += 1;
    const turnId = `${this.#interaction}:turn:${this.#count}`;
    this.#boundaries.push({ turnId, offsetMs });
    this.#boundaries.sort((one, other) => one.offsetMs - other.offsetMs);
    return turnId;
  }
}
