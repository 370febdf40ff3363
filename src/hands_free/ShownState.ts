import type { Clock } from "#/platform/scheduling/clock";
import type { Watchable } from "#/platform/Watched";

/**
 * Describes a state when somebody looks, and says once that it has changed, however much has. Drawing waits until
 * what has to happen soon is on its way.
 */
export class ShownState<T extends object> implements Watchable<T> {
  #shown?: T;
  #isTelling = false;
  readonly #listeners = new Set<() => void>();

  constructor(
    private readonly describe: () => T,
    private readonly clock: Pick<Clock, "after">,
  ) {}

  get = (): T => (this.#shown ??= this.describe());

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  };

  change(): void {
    this.#shown = undefined;
    if (this.#isTelling) return;
    this.#isTelling = true;
    this.clock.after(0, () => {
      this.#isTelling = false;
      for (const listener of new Set(this.#listeners)) listener();
    });
  }
}
