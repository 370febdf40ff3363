import { number } from "./audioThread";

export class AudioBufferHalf {
  readonly #channels: Float32Array<ArrayBuffer>[];

  constructor(
    readonly numberOfChannels: number,
    readonly length: number,
    readonly sampleRate: number,
  ) {
    this.#channels = Array.from(
      { length: number(numberOfChannels) },
      () => new Float32Array(number(length)),
    );
  }

  static of(samples: Float32Array, rate: number): AudioBufferHalf {
    const buffer = new AudioBufferHalf(1, samples.length, rate);
    buffer.getChannelData(0).set(samples);
    return buffer;
  }

  get duration(): number {
    return this.length / this.sampleRate;
  }

  /** The buffer's own memory, not a copy. */
  getChannelData(channel: number): Float32Array<ArrayBuffer> {
    return this.#channels[channel]!;
  }

  /** Copies the whole memory behind the samples, even if they are only a part of it. */
  copyToChannel(source: Float32Array, channel: number, start: number): void {
    const all = new Float32Array(source.buffer);
    if (this.length - start < all.length)
      throw new Error("Not enough space to copy to destination.");
    this.#channels[channel]!.set(all, start);
  }

  copyFromChannel(target: Float32Array, channel: number, start: number): void {
    const all = new Float32Array(target.buffer);
    if (this.length - start < all.length) throw new Error("Not enough data to copy from source.");
    all.set(this.#channels[channel]!.subarray(start, start + all.length));
  }
}
