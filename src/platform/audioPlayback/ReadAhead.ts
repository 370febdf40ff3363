const MOST_HELD = 12;

/** Holds the sounds last read ahead. One that could not be read is read again when it is wanted. */
export class ReadAhead<Sound> {
  readonly #held = new Map<string, Promise<Sound | undefined>>();

  constructor(private readonly read: (path: string) => Promise<Sound>) {}

  readonly prepare = (path: string): void => this.hold(path, this.read(path));

  hold(path: string, sound: Promise<Sound>): void {
    this.#held.delete(path);
    this.#held.set(
      path,
      sound.catch(() => undefined),
    );
    const [oldest] = this.#held.keys();
    if (this.#held.size > MOST_HELD && oldest !== undefined) this.#held.delete(oldest);
  }

  readonly isHeld = async (path: string): Promise<boolean> =>
    (await this.#held.get(path)) !== undefined;

  async take(path: string): Promise<Sound> {
    return (await this.#held.get(path)) ?? this.read(path);
  }

  /** After a failure: the file may be replaced. */
  forget(path: string): void {
    this.#held.delete(path);
  }
}
