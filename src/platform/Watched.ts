import { useSyncExternalStore } from "react";
import { Listeners } from "./Listeners";

/** What an object that lives long publishes: its newest value, and a call at every change. */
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

/** What others get to see of it. */
export type Watchable<T> = Pick<Watched<T>, "get" | "subscribe">;

const whole = <T>(value: T) => value;

/** The newest value, or a part of it, which must be a stored one and never a new object per call. */
export function useWatched<T>(watched: Watchable<T>): T;
export function useWatched<T, Part>(watched: Watchable<T>, select: (value: T) => Part): Part;
export function useWatched<T>(watched: Watchable<T>, select: (value: T) => unknown = whole) {
  return useSyncExternalStore(watched.subscribe, () => select(watched.get()));
}
