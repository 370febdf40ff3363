interface Observer<T> {
  next(item: T): void;
  complete?(): void;
}

/**
 * A stream from the app to a hub: an argument of a hub method, whose items follow one by one. Sent once more after
 * an outage, it goes on.
 */
export class UploadStream<T> {
  #observer?: Observer<T>;
  /** What came before it was sent for the first time. */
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

  /** False when it was not taken: the line is lost, or the stream has ended. The caller keeps the item then. */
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

  /** Its connection is gone. The package would go on taking items, and lose them. */
  cutOff(): void {
    this.#observer = undefined;
  }
}
