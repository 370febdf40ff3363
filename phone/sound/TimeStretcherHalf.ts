const HOP_SECONDS = 0.01;
const WINDOW_SECONDS = 0.02;
const SEARCH_SECONDS = 0.03;

/**
 * Changes the speed of speech but not its pitch, in the same steps as the package. Each step needs much of the
 * following sound, so the last part stays inside until more arrives. The package searches for the best matching
 * piece; this version continues the last one for as long as possible.
 */
export class TimeStretcherHalf {
  readonly #input: number[] = [];
  readonly #output: number[] = [];
  readonly #hop: number;
  readonly #window: number;
  readonly #search: number;
  /** The position in the input where the next piece would continue seamlessly. */
  #target = 0;
  /** The position that the current speed requires. */
  #position = 0;

  constructor(sampleRate: number) {
    this.#hop = Math.round(HOP_SECONDS * sampleRate);
    this.#window = 2 * Math.round((WINDOW_SECONDS * sampleRate) / 2);
    this.#search = Math.round(SEARCH_SECONDS * sampleRate);
  }

  process(input: number[], length: number, speed: number): number[] {
    this.#input.push(...input);
    while (this.#output.length < length && this.#step(speed));
    const ready = this.#output.splice(0, length);
    return [...ready, ...Array<number>(length - ready.length).fill(0)];
  }

  #step(speed: number): boolean {
    const from = Math.round(this.#position) - (this.#search / 2 + this.#window / 2 - 1);
    const to = from + this.#search + this.#window - 1;
    if (Math.max(this.#target + this.#window, to + this.#window) > this.#input.length) return false;
    const goesOn = this.#target >= from && this.#target + this.#window <= to;
    const start = Math.round(goesOn ? this.#target : from);
    for (let at = start; at < start + this.#hop; at += 1) this.#output.push(this.#input[at] ?? 0);
    this.#target = start + this.#hop;
    this.#position += this.#hop * speed;
    return true;
  }
}
