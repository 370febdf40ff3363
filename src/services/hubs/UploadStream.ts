interface Observer<T> {
  next(item: T): void;
  complete?(): void;
}

/** A stream from the app to a hub: an argument of a hub method, whose items follow one by one. */
export class UploadStream<T> {
  #observer?: Observer<T>;

  /** Called by the hub package when it sends the method. */
  subscribe(observer: Observer<T>): { dispose(): void } {
    this.#observer = observer;
    return {
      dispose: () => {
        this.#observer = undefined;
      },
    };
  }

  next(item: T): void {
    this.#observer?.next(item);
  }

  complete(): void {
    this.#observer?.complete?.();
    this.#observer = undefined;
  }
}
