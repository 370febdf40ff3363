/** Who spoke when: a turn lasts until the next one's place in the audio. */
export class Turns {
  /** The turn that what is heard or typed now belongs to. */
  current = "";
  #interaction = 0;
  #count = 0;
  /** By their place. */
  #boundaries: { turnId: string; offsetMs: number }[] = [];
  /** Their input is over. */
  readonly #ended = new Set<string>();
  /** All that was said in them is written down. */
  readonly #settled = new Set<string>();
  readonly #cutOff = new Set<string>();
  /** Nobody wants to hear more of them. */
  readonly #interrupted = new Set<string>();

  /** For the next interaction. Its turns carry its number. */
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

  /** Somebody else speaks from here on, in a turn of their own. */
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

  /** All turns so far are written down. */
  settle(): void {
    for (const { turnId } of this.#boundaries) this.#settled.add(turnId);
  }
  isSettled(turnId: string): boolean {
    return this.#settled.has(turnId);
  }

  /** Its speaker was cut off. What is still made of that half isn't what they said. */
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

  /** Whether it is one of the interaction under way. */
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
