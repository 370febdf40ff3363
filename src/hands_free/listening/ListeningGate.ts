import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";

/** Who wants that nobody is heard: the cue before the first word, a translation, a replay, the end. */
type Holder = "start" | "playback" | "interruption" | "stop";

interface GateMeans {
  setOutboundAudioSuppressed(suppressed: boolean): Promise<void>;
  onChange(): void;
}

/**
 * Whether what the microphone hears counts. Closed as soon as one asks for that, and open again only when nobody
 * holds it any more and the device has agreed.
 */
export class ListeningGate {
  readonly #holders = new Set<Holder>();
  readonly #queue = createPromiseQueue();
  #isSuppressed = false;
  #isOpen = true;

  constructor(private readonly means: GateMeans) {}

  isOpen(): boolean {
    return this.#isOpen;
  }

  /** A replay or a discard holds it: the speech before it is unwanted. */
  isInterrupted(): boolean {
    return this.#holders.has("interruption");
  }

  /** What the device was told last. */
  isSuppressed(): boolean {
    return this.#isSuppressed;
  }

  /** Gives false when the device refuses. */
  close(holder: Holder): Promise<boolean> {
    this.#holders.add(holder);
    this.#show(false);
    return this.#apply();
  }

  /** Gives false when the device stays deaf. */
  open(holder: Holder): Promise<boolean> {
    return this.#holders.delete(holder) ? this.#apply() : Promise.resolve(true);
  }

  openForAll(): Promise<boolean> {
    this.#holders.clear();
    return this.#apply();
  }

  #apply(): Promise<boolean> {
    return this.#queue.add(async () => {
      const isWanted = this.#holders.size > 0;
      try {
        if (isWanted !== this.#isSuppressed) await this.means.setOutboundAudioSuppressed(isWanted);
      } catch {
        return false;
      }
      this.#isSuppressed = isWanted;
      if (!isWanted && this.#holders.size === 0) this.#show(true);
      return true;
    });
  }

  #show(isOpen: boolean): void {
    if (isOpen === this.#isOpen) return;
    this.#isOpen = isOpen;
    this.means.onChange();
  }
}
