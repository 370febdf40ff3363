import { isIos, kept } from "../machine/phone";
import { front } from "../native/reactNative";

/** An Android context's connection to the output device. */
export interface OutputStream {
  /** The system disconnects it. The package then tries to open another one at once. */
  onDisconnected(): void;
  /** iOS interrupts it. */
  onInterrupted(): void;
}

/** The output device, which all streams share. */
class OutputDevice {
  /** Some Android phones allow only one stream: the latest one. */
  isExclusive = false;
  /** During a phone call, or while a headset connects. */
  isTaken = false;
  /** iOS allows neither output nor recording during a phone call, nor in the background. */
  get isRefused(): boolean {
    return isIos && (this.isTaken || front.state === "background");
  }
  /** The streams that run, even if they play only silence: meanwhile the phone can't sleep. */
  readonly running = new Set<OutputStream>();
  #streams = new Set<OutputStream>();

  open(stream: OutputStream): boolean {
    if (this.isTaken && !isIos) return false;
    const others = [...this.#streams];
    // A disconnected stream tries to reopen while the new one has the device.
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
  /** A headset connects, and the device isn't ready yet when the package tries to reopen it. */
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
