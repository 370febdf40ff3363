// The package's two ways to play samples, as on its audio thread. Both play at the context's sample rate, whatever
// their own is.
import type { AudioBufferHalf } from "./AudioBufferHalf";
import { type EventHandlers, number } from "./audioThread";
import { describeSound, heardSounds } from "./room";
import { TimeStretcherHalf } from "./TimeStretcherHalf";
import { sampleAt } from "./sampleAt";

const MAX_RATE = 4;
/** The number of samples that are processed at once. */
const PORTION = 128;
/** Silence that the package adds after sound with pitch correction. */
const TAIL_SECONDS = 0.03;

/**
 * A parameter with a single current value: setValueAtTime checks the time but applies the value at
 * once.
 */
class ParamHalf {
  minValue = -3.4e38;
  maxValue = 3.4e38;
  constructor(
    public value: number,
    readonly defaultValue = value,
  ) {}
  setValueAtTime(value: number, time: number): void {
    number(time);
    this.value = number(value);
  }
  checkCurveExclusion = () => ({ status: "success" });
}

interface Options {
  pitchCorrection?: boolean;
}

/**
 * The playback that both kinds of source share. Each call of render pulls samples through the
 * subclass's read, optionally stretches them, and mixes them into the output; read may set
 * hasEnded, which makes render finish the source.
 */
abstract class SourceHalf {
  readonly numberOfInputs = 0;
  readonly numberOfOutputs = 1;
  readonly channelCount = 2;
  readonly channelCountMode = "max";
  readonly channelInterpretation = "speakers";
  readonly detune = new ParamHalf(0);
  readonly playbackRate = new ParamHalf(1);
  isConnected = false;
  /** Until then the context keeps the source with all its samples. */
  isFinished = false;
  #isToStop = false;
  protected isPlaying = false;
  /** All samples have been read. */
  protected hasEnded = false;
  protected position = 0;
  protected readonly tail: number;
  readonly #stretcher?: TimeStretcherHalf;
  readonly #ended;
  readonly #played: number[] = [];

  constructor(
    protected readonly events: EventHandlers,
    protected readonly rate: number,
    { pitchCorrection = false }: Options,
  ) {
    this.#ended = events.slot("ended");
    // At 48,000 Hz the tail is 1440 samples; without pitch correction there is none.
    this.tail = pitchCorrection ? Math.round(TAIL_SECONDS * rate) : 0;
    if (pitchCorrection) this.#stretcher = new TimeStretcherHalf(rate);
  }

  set onEnded(id: string) {
    this.#ended.assign(id);
  }
  connect(): void {
    this.isConnected = true;
  }
  disconnect(): void {
    this.isConnected = false;
  }
  /**
   * Only sets a flag, whatever the time given; the next render of a playing source that isn't
   * empty acts on it.
   */
  stop(when: number): void {
    number(when);
    this.#isToStop = true;
  }

  /**
   * Reports the end and records what was played as one sound. Complete silence leaves no record.
   */
  protected finish(): void {
    this.isPlaying = false;
    this.isFinished = true;
    this.#ended.dispatch({});
    const sound = describeSound(Float32Array.from(this.#played), this.rate);
    if (sound) heardSounds.push(sound);
  }
  /** A source without samples is skipped, so it can't end either. */
  protected abstract isEmpty(): boolean;
  /** The sample at the current position, or undefined. */
  protected abstract read(): number | undefined;

  render(output: Float32Array): void {
    if (this.#isToStop && this.isPlaying && !this.isEmpty()) this.finish();
    if (!this.isPlaying) return;
    const speed = Math.min(MAX_RATE, this.playbackRate.value);
    // An output of 480 samples takes three portions of 128 and one of 96.
    for (let from = 0; from < output.length && !this.hasEnded; from += PORTION) {
      const length = Math.min(PORTION, output.length - from);
      // At speed 1.5, the stretcher gets 192 neighbouring samples for 128 of output and so keeps
      // the pitch. Without it, 128 samples are read 1.5 apart, which raises the pitch.
      const samples = this.#stretcher
        ? this.#stretcher.process(this.#take(Math.ceil(speed * length), 1), length, speed)
        : this.#take(length, speed);
      // Adds instead of overwriting, so that sounds already in the output remain.
      samples.forEach((sample, at) => (output[from + at]! += sample));
      this.#played.push(...samples);
    }
    if (this.hasEnded) this.finish();
  }

  /**
   * Gives fewer samples than asked if read sets hasEnded on the way; missing samples become
   * silence.
   */
  #take(length: number, step: number): number[] {
    const samples: number[] = [];
    while (samples.length < length && !this.hasEnded) {
      samples.push(this.read() ?? 0);
      this.position += step;
    }
    return samples;
  }
}

export class BufferSourceHalf extends SourceHalf {
  #samples?: Float32Array;

  setBuffer(buffer: AudioBufferHalf | null): void {
    this.#samples = buffer?.getChannelData(0);
  }
  start(when: number, offset: number): void {
    number(when);
    // The offset is in seconds, the position in samples.
    this.position = number(offset) * this.rate;
    this.isPlaying = true;
  }
  protected isEmpty = () => !this.#samples;
  protected read(): number | undefined {
    const samples = this.#samples;
    // Past the samples, read gives undefined, which plays as silence until the tail is over.
    // Without a buffer the source never ends by itself.
    this.hasEnded = !!samples && this.position >= samples.length + this.tail;
    return samples && sampleAt(samples, this.position);
  }
}

interface Piece {
  id: string;
  samples: Float32Array;
}

/**
 * Plays its pieces back to back. An empty queue doesn't set hasEnded, so the source stays silent
 * and waits for more; only stop finishes it.
 */
export class QueueSourceHalf extends SourceHalf {
  readonly #pieces: Piece[] = [];
  #lastId = 0;
  #hasTail = false;
  readonly #bufferEnded = this.events.slot("bufferEnded");

  set onBufferEnded(id: string) {
    this.#bufferEnded.assign(id);
  }
  enqueueBuffer(buffer: AudioBufferHalf): string {
    const id = String(this.#lastId++);
    // The copy keeps later changes to the buffer out of the queue.
    this.#pieces.push({ id, samples: buffer.getChannelData(0).slice() });
    // Each new buffer calls for the silence again, since it is now the last one.
    this.#hasTail = this.tail > 0;
    return id;
  }
  start(when: number, offset: number): void {
    number(when);
    this.position = number(offset) * this.rate;
    this.isPlaying = true;
  }
  protected isEmpty = () => this.#pieces.length === 0;
  protected read(): number | undefined {
    const piece = this.#pieces[0];
    if (!piece) {
      // The position also advances during silence; without this reset the next piece would lose
      // its beginning.
      this.position = 0;
      return undefined;
    }
    if (this.position < piece.samples.length) return sampleAt(piece.samples, this.position);
    // Keeps the fraction across the seam: position 1000.5 in a piece of 1000 samples becomes 0.5
    // in the next.
    this.position -= piece.samples.length;
    this.#pieces.shift();
    if (this.#pieces.length === 0 && this.#hasTail) {
      // The last buffer ends only after the added silence.
      this.#hasTail = false;
      // The silence takes over the id, so the event for the last buffer is sent when the silence
      // ends.
      this.#pieces.push({ id: piece.id, samples: new Float32Array(this.tail) });
    } else
      this.#bufferEnded.dispatch({
        bufferId: piece.id,
        isLastBufferInQueue: this.#pieces.length === 0,
      });
    // Reads on in the next piece, passing over any that is shorter than the remaining position.
    return this.read();
  }
  protected override finish(): void {
    // Pieces dropped here get no bufferEnded event.
    this.#pieces.length = 0;
    super.finish();
  }
}
