import { appProcess } from "../machine/modules";
import { isIos } from "../machine/phone";
import { everyTick, type EventHandlers, number, onThread } from "./audioThread";
import { deafen, microphone } from "./microphone";
import { outputDevice, type OutputStream } from "./OutputDevice";
import { indexAt, now, OUTPUT_DELAY_MS, playInRoom, ROOM_RATE } from "./room";
import { BufferSourceHalf, QueueSourceHalf } from "./sources";
import { sampleAt } from "./sampleAt";

/** Sleeping threads wake with different delays. */
const SLOW_THREAD_MS = 8;
const QUICK_THREAD_MS = 1;

type Source = BufferSourceHalf | QueueSourceHalf;

/**
 * An audio context of the package. It opens its output when it is created. After a lost output it tries once to open
 * another one.
 */
export class AudioContextHalf implements OutputStream {
  readonly destination = {
    isDestination: true,
    numberOfInputs: 1,
    numberOfOutputs: 0,
    channelCount: 2,
  };
  readonly #sources = new Set<Source>();
  #isClosed = false;
  #hasStream: boolean;
  #isSuspended = true;
  #frames = 0;
  /** The position of its next sample in the room's sound. */
  #place = 0;

  constructor(
    readonly sampleRate: number,
    private readonly events: EventHandlers,
  ) {
    number(sampleRate);
    this.#hasStream = outputDevice.open(this);
    everyTick(() => this.#render());
    appProcess().onEnd(() => outputDevice.close(this));
  }

  get currentTime(): number {
    return this.#frames / this.sampleRate;
  }
  get state(): string {
    return this.#isClosed
      ? "closed"
      : this.#isRunning && !this.#isSuspended
        ? "running"
        : "suspended";
  }

  get #isRunning(): boolean {
    return outputDevice.running.has(this);
  }

  onDisconnected(): void {
    outputDevice.running.delete(this);
    this.#hasStream = outputDevice.open(this);
    // This also starts a suspended context, as the package does.
    if (this.#hasStream) this.#begin();
  }
  onInterrupted(): void {
    outputDevice.running.delete(this);
  }

  resume = () =>
    onThread(QUICK_THREAD_MS, () => {
      if (this.#isClosed || !this.#hasStream || outputDevice.isRefused)
        throw new Error("Failed to resume audio context.");
      if (!this.#isRunning) this.#begin();
      this.#isSuspended = false;
    });
  suspend = () =>
    onThread(SLOW_THREAD_MS, () => {
      if (this.#isClosed) throw new Error("Failed to suspend audio context.");
      if (this.state === "suspended") return;
      outputDevice.running.delete(this);
      this.#isSuspended = true;
    });
  close = () =>
    onThread(QUICK_THREAD_MS, () => {
      this.#isClosed = true;
      this.#hasStream = false;
      this.#sources.clear();
      outputDevice.close(this);
    });

  createBufferSource = (options: object) =>
    this.#add(new BufferSourceHalf(this.events, this.sampleRate, options));
  createBufferQueueSource = (options: object) =>
    this.#add(new QueueSourceHalf(this.events, this.sampleRate, options));

  #add<Kind extends Source>(source: Kind): Kind {
    this.#sources.add(source);
    return source;
  }
  #begin(): void {
    outputDevice.running.add(this);
    // On iOS, output and microphone share one engine, which restarts.
    if (isIos && microphone.recorder) deafen();
    this.#place = indexAt(now() + OUTPUT_DELAY_MS);
  }
  #render(): void {
    if (outputDevice.isRefused) this.onInterrupted();
    if (!this.#isRunning) return;
    const length = indexAt(now() + OUTPUT_DELAY_MS) - this.#place;
    const samples = new Float32Array(Math.round((length * this.sampleRate) / ROOM_RATE));
    for (const source of this.#sources) {
      if (source.isConnected) source.render(samples);
      if (source.isFinished) this.#sources.delete(source);
    }
    const inRoom = Float32Array.from(
      { length },
      (_, at) => sampleAt(samples, (at * this.sampleRate) / ROOM_RATE) ?? 0,
    );
    playInRoom(this.#place, inRoom);
    this.#place += length;
    this.#frames += samples.length;
  }
}
