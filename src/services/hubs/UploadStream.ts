interface Observer<T> {
  next(item: T): void;
  complete?(): void;
}

/**
 * A stream from the app to a hub. It is passed to a hub method as an argument, and its items are sent one by one. After
 * an outage it can be passed again and continues.
 */
export class UploadStream<T> {
  #observer?: Observer<T>;
  /** Items from before the first `subscribe`. */
  #waiting: T[] | undefined = [];
  #isComplete = false;

  /** Called by the hub package when it sends the method. */
  subscribe(observer: Observer<T>): { dispose(): void } {
    this.#observer = observer;
    for (const item of this.#waiting ?? []) observer.next(item);
    this.#waiting = undefined;
    if (this.#isComplete) this.complete();
    return {
      dispose: () => {
        if (this.#observer === observer) this.cutOff();
      },
    };
  }

  /** Gives false if the connection is lost or the stream has ended. The item isn't sent then. */
  next(item: T): boolean {
    if (this.#isComplete) return false;
    if (this.#waiting) return this.#waiting.push(item) > 0;
    this.#observer?.next(item);
    return !!this.#observer;
  }

  complete(): void {
    this.#isComplete = true;
    this.#observer?.complete?.();
    this.#observer = undefined;
  }

  /** To be called when the connection is lost, since the hub package would accept further items and drop them. */
  cutOff(): void {
    this.#observer = undefined;
  }
}
