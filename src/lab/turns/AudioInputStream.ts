import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { joinBytes } from "#/platform/pcm/frames";
import { BYTES_PER_MS } from "#/platform/pcm/samples";

export const MICROPHONE_LOST = "Microphone audio stopped. Start again.";

const MOST_BATCH_BYTES = 6400;
/** 100 ms of sound is sent without waiting for more. */
const BATCH_BYTES = 3200;
const LONGEST_WAIT_MS = 100;
/** 30 s. */
const MOST_WAITING_BYTES = 960_000;
const CHECK_MS = 1000;
const LONGEST_WITHOUT_AUDIO_MS = 15_000;

/** Sends a batch in Base64. */
type Sender = (audio: string) => Promise<void>;

/** Sends sound to the executor in batches, and keeps it until the executor takes it. */
export class AudioInputStream {
  #heardBytes = 0;
  #waiting: { bytes: Uint8Array; heardAt: number }[] = [];
  #waitingBytes = 0;
  #sendingBytes = 0;
  #sender?: Sender;
  #sending?: Promise<void>;
  #isFlushing = false;
  #isStopped = false;
  #lastHeardAt = performance.now();
  #timer?: ReturnType<typeof setTimeout>;
  #check?: ReturnType<typeof setInterval>;
  readonly #onFailure: (failure: unknown) => void;

  /** `onFailure` gets a text for the user, or the sender's error. */
  constructor(onFailure: (failure: unknown) => void) {
    this.#onFailure = onFailure;
  }

  /** The length of all sound that was accepted so far. */
  get offsetMs(): number {
    return this.#heardBytes / BYTES_PER_MS;
  }

  /** From now on it is a failure if the microphone delivers nothing for 15 s while `isListening`. */
  monitor(isListening: () => boolean): void {
    if (this.#isStopped) return;
    this.resetCaptureClock();
    clearInterval(this.#check);
    this.#check = setInterval(() => {
      const isStalled = performance.now() - this.#lastHeardAt > LONGEST_WITHOUT_AUDIO_MS;
      if (isStalled && isListening()) this.#fail(MICROPHONE_LOST);
    }, CHECK_MS);
  }

  resetCaptureClock(): void {
    this.#lastHeardAt = performance.now();
  }

  connect(sender: Sender): void {
    if (this.#isStopped) return;
    this.#sender = sender;
    this.#sendSoon(true);
  }

  accept(bytes: Uint8Array): boolean {
    if (this.#isStopped) return false;
    this.resetCaptureClock();
    if (this.#waitingBytes + this.#sendingBytes + bytes.length > MOST_WAITING_BYTES) {
      this.#fail("Audio delivery cannot keep up. Start again.");
      return false;
    }
    this.#heardBytes += bytes.length;
    if (bytes.length > 0) {
      this.#waiting.push({ bytes, heardAt: this.#lastHeardAt });
      this.#waitingBytes += bytes.length;
      this.#sendSoon();
    }
    return true;
  }

  /** Completes when everything was sent or the stream has failed. */
  async flush(): Promise<void> {
    this.#isFlushing = true;
    this.#sendSoon();
    await this.#sending;
    this.#isFlushing = false;
  }

  stop(): void {
    this.#isStopped = true;
    this.#waiting = [];
    this.#waitingBytes = 0;
    clearTimeout(this.#timer);
    clearInterval(this.#check);
  }

  #sendSoon(isUrgent = this.#isFlushing): void {
    const oldest = this.#waiting[0];
    if (this.#isStopped || !this.#sender || this.#sending || !oldest) return;
    const waitMs = LONGEST_WAIT_MS - (performance.now() - oldest.heardAt);
    clearTimeout(this.#timer);
    if (isUrgent || waitMs <= 0 || this.#waitingBytes >= BATCH_BYTES)
      this.#sending = this.#send(this.#sender);
    else this.#timer = setTimeout(() => this.#sendSoon(true), waitMs);
  }

  async #send(sender: Sender): Promise<void> {
    try {
      do {
        await sender(uint8ArrayToBase64(this.#takeBatch()));
        this.#sendingBytes = 0;
      } while (this.#waitingBytes >= (this.#isFlushing ? 1 : BATCH_BYTES));
    } catch (error) {
      this.#fail(error);
    }
    this.#sending = undefined;
    this.#sendSoon();
  }

  #takeBatch(): Uint8Array {
    const batch: Uint8Array[] = [];
    let space = MOST_BATCH_BYTES;
    while (space > 0 && this.#waiting[0]) {
      const [next] = this.#waiting;
      const part = next.bytes.subarray(0, space);
      next.bytes = next.bytes.subarray(part.length);
      if (next.bytes.length === 0) this.#waiting.shift();
      batch.push(part);
      space -= part.length;
    }
    this.#sendingBytes = MOST_BATCH_BYTES - space;
    this.#waitingBytes -= this.#sendingBytes;
    return joinBytes(batch);
  }

  #fail(failure: unknown): void {
    if (this.#isStopped) return;
    this.stop();
    this.#onFailure(failure);
  }
}
