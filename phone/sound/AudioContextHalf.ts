import { appProcess } from "../machine/modules";
import { everyTick, type EventHandlers, number, onThread } from "./audioThread";
import { outputDevice, type OutputStream } from "./OutputDevice";
import { indexAt, now, OUTPUT_DELAY_MS, playInRoom, ROOM_RATE } from "./room";
import { BufferSourceHalf, QueueSourceHalf } from "./sources";

/** Threads that have slept take their time, some more than others. */
const SLOW_THREAD_MS = 8;
const QUICK_THREAD_MS = 1;

type Source = BufferSourceHalf | QueueSourceHalf;

/** A context of the package. Its loudspeaker is opened when it is made, and a lost one that can't be had at once is lost for good. */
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
  #isRunning = false;
  #frames = 0;
  /** Where in the room's time its next sample belongs. */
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
    return this.#isClosed ? "closed" : this.#isRunning ? "running" : "suspended";
  }

  onDisconnected(): void {
    const wasRunning = this.#isRunning;
    this.#isRunning = false;
    this.#hasStream = outputDevice.open(this);
    if (this.#hasStream && wasRunning) this.#begin();
  }

  resume = () =>
    onThread(QUICK_THREAD_MS, () => {
      if (this.#isClosed || !this.#hasStream) throw new Error("Failed to resume audio context.");
      if (!this.#isRunning) this.#begin();
    });
  suspend = () =>
    onThread(SLOW_THREAD_MS, () => {
      if (this.#isClosed) throw new Error("Failed to suspend audio context.");
      this.#isRunning = false;
    });
  close = () =>
    onThread(QUICK_THREAD_MS, () => {
      this.#isClosed = true;
      this.#isRunning = this.#hasStream = false;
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
    this.#isRunning = true;
    this.#place = indexAt(now() + OUTPUT_DELAY_MS);
  }
  #render(): void {
    if (!this.#isRunning) return;
    const length = indexAt(now() + OUTPUT_DELAY_MS) - this.#place;
    const samples = new Float32Array(Math.round((length * this.sampleRate) / ROOM_RATE));
    for (const source of this.#sources) if (source.isConnected) source.render(samples);
    const inRoom = Float32Array.from(
      { length },
      (_, at) => samples[Math.floor((at * this.sampleRate) / ROOM_RATE)] ?? 0,
    );
    playInRoom(this.#place, inRoom);
    this.#place += length;
    this.#frames += samples.length;
  }
}
