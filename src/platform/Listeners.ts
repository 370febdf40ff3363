/** Who wants to hear of something that happens. */
export class Listeners<Told extends unknown[] = []> {
  readonly #all = new Set<(...told: Told) => void>();

  /** Gives the way to end it. */
  add = (listener: (...told: Told) => void): (() => void) => {
    this.#all.add(listener);
    return () => void this.#all.delete(listener);
  };

  tell = (...told: Told): void => {
    for (const listener of new Set(this.#all)) listener(...told);
  };
}
