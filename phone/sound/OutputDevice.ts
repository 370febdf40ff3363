import { isIos, kept } from "../machine/phone";
import { front } from "../native/reactNative";

/** What an Android context has of the loudspeaker. */
export interface OutputStream {
  /** The system takes it away: the package asks for another one at once. */
  onDisconnected(): void;
  /** An iPhone's system stops it. */
  onInterrupted(): void;
}

/** The loudspeaker as the system shares it out. */
class OutputDevice {
  /** Some Androids give it to one stream alone: whoever comes last. */
  isExclusive = false;
  /** A call or a headset that is just being connected. */
  isTaken = false;
  /** An iPhone lets nobody sound or listen in a call, nor this app while it is behind others. */
  get isRefused(): boolean {
    return isIos && (this.isTaken || front.state === "background");
  }
  /** Those that play, if only silence: a phone can't sleep meanwhile. */
  readonly running = new Set<OutputStream>();
  #streams = new Set<OutputStream>();

  open(stream: OutputStream): boolean {
    if (this.isTaken && !isIos) return false;
    const others = [...this.#streams];
    // Whoever is thrown out asks again while the new one has it.
    if (this.isExclusive && others.length > 0) {
      this.isTaken = true;
      for (const other of others) this.#disconnect(other);
      this.isTaken = false;
    }
    this.#streams.add(stream);
    return true;
  }
  close(stream: OutputStream): void {
    this.#streams.delete(stream);
    this.running.delete(stream);
  }
  interrupt(): void {
    for (const stream of this.#streams) stream.onInterrupted();
  }
  /** A headset comes, and the device isn't ready yet when the package asks for it again. */
  changeRoute(): void {
    const streams = [...this.#streams];
    this.isTaken = true;
    for (const stream of streams) this.#disconnect(stream);
    this.isTaken = false;
  }
  #disconnect(stream: OutputStream): void {
    this.#streams.delete(stream);
    stream.onDisconnected();
  }
}

export const outputDevice = kept("outputDevice", () => new OutputDevice());
