import { useSyncExternalStore } from "react";
import { Listeners } from "./Listeners";

/** A value that can be observed: calls its listeners at every change. */
export class Watched<T> {
  #value: T;
  readonly #listeners = new Listeners();

  constructor(value: T) {
    this.#value = value;
  }

  get = (): T => this.#value;

  set = (value: T): void => {
    if (Object.is(value, this.#value)) return;
    this.#value = value;
    this.#listeners.tell();
  };

  subscribe = this.#listeners.add;
}

/** The read-only side of a `Watched`. */
export type Watchable<T> = Pick<Watched<T>, "get" | "subscribe">;

const whole = <T>(value: T) => value;

/**
 * The newest value, or a part of it. `select` must return a stored object: a new one per call would render for ever.
 */
export function useWatched<T>(watched: Watchable<T>): T;
export function useWatched<T, Part>(watched: Watchable<T>, select: (value: T) => Part): Part;
export function useWatched<T>(watched: Watchable<T>, select: (value: T) => unknown = whole) {
  return useSyncExternalStore(watched.subscribe, () => select(watched.get()));
}
