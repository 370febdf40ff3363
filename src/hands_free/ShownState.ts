import { Listeners } from "#/platform/Listeners";
import type { Clock } from "#/platform/scheduling/clock";
import type { Watchable } from "#/platform/Watched";

/**
 * Computes a state when it is read, and reports any number of changes at once. The listeners are called in a later
 * task, so that drawing doesn't delay the sound.
 */
export class ShownState<T extends object> implements Watchable<T> {
  #shown?: T;
  #isTelling = false;
  readonly #listeners = new Listeners();

  constructor(
    private readonly describe: () => T,
    private readonly clock: Pick<Clock, "after">,
  ) {}

  get = (): T => (this.#shown ??= this.describe());

  subscribe = this.#listeners.add;

  change(): void {
    this.#shown = undefined;
    if (this.#isTelling) return;
    this.#isTelling = true;
    this.clock.after(0, () => {
      this.#isTelling = false;
      this.#listeners.tell();
    });
  }
}
