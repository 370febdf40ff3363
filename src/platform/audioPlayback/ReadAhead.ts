const MOST_HELD = 12;

/** Caches the sounds that were read ahead last. A failed read is repeated when the sound is played. */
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

  /** For a sound that failed to play: its file may be replaced, and is then read anew. */
  forget(path: string): void {
    this.#held.delete(path);
  }
}
