/** A set of functions that are called together when something happens. */
export class Listeners<Told extends unknown[] = []> {
  readonly #all = new Set<(...told: Told) => void>();

  /** Returns a function that removes the listener. */
  add = (listener: (...told: Told) => void): (() => void) => {
    this.#all.add(listener);
    return () => void this.#all.delete(listener);
  };

  tell = (...told: Told): void => {
    for (const listener of new Set(this.#all)) listener(...told);
  };
}
