/*
 * Simulates the phone side of a recorder by turning the room's sound into buffers at the sample
 * rate the app asked for. The wanted format is stored first; start then begins a tick that hears
 * the new sound, converts it into a pending list and emits the full buffers that list holds.
 * Stopping ends the tick and sends the remainder. The shared microphone object records who is
 * recording, and the output device can refuse or silence a recording.
 */
import { AudioBufferHalf } from "./AudioBufferHalf";
import { everyTick, type EventHandlers, number, onThread } from "./audioThread";
import { isIos } from "../machine/phone";
import { goOverToWireless, microphone } from "./microphone";
import { outputDevice } from "./OutputDevice";
import { hearInRoom, indexAt, now, ROOM_RATE } from "./room";
import { sampleAt } from "./sampleAt";

const START_MS = 60;
const STOP_MS = 20;
/** Background noise of any microphone. */
const OWN_NOISE = 0.0005;

interface Wanted {
  sampleRate: number;
  bufferLength: number;
  channelCount: number;
  callbackId: string;
}

const success = { status: "success" };
const failure = (message: string) => ({ status: "error", message });

/** The package's recorder. A phone has only one recording at a time. */
export class AudioRecorderHalf {
  #wanted?: Wanted;
  #stopListening?: () => void;
  #samples: number[] = [];
  /**
   * Samples delivered so far, from which the time of the next buffer follows.
   */
  #emitted = 0;
  /** The position of the next sample in the next chunk of sound. */
  #place = 0;
  readonly #ready;
  readonly #error;

  constructor(events: EventHandlers) {
    this.#ready = events.slot("audioReady");
    this.#error = events.slot("recorderError");
  }

  setOnAudioReady(wanted: Wanted) {
    // Throws on a missing value before anything is stored, so a failed call leaves the former
    // settings in place.
    for (const name of ["sampleRate", "bufferLength", "channelCount"] as const)
      number(wanted[name]);
    this.#wanted = wanted;
    this.#ready.assign(wanted.callbackId);
    return success;
  }
  clearOnAudioReady(): void {
    this.#ready.assign("0");
  }
  setOnError({ callbackId }: { callbackId: string }): void {
    this.#error.assign(callbackId);
  }
  clearOnError(): void {
    this.#error.assign("0");
  }

  start = () =>
    onThread(START_MS, () => {
      if (microphone.permission !== "Granted")
        return failure("Microphone permissions are not granted");
      if (microphone.recorder && microphone.recorder !== this)
        return failure("Another recording is already in progress");
      if (this.#stopListening) return failure("Recorder is already recording");
      if (outputDevice.isRefused) return failure("Failed to start native recorder");
      microphone.recorder = this;
      if (isIos) goOverToWireless(this);
      // Infinity is left over from an interrupted recording; without this reset a new one would
      // deliver nothing.
      if (microphone.deafUntil === Infinity) microphone.deafUntil = 0;
      let from = indexAt(now());
      const rateAtStart = microphone.rate;
      this.#stopListening = everyTick(() => {
        // After an interruption, a recorder delivers nothing on iOS, and silence on Android.
        if (outputDevice.isRefused) microphone.deafUntil = Infinity;
        // Skips the sound of a deaf period. Once this is Infinity it stays so, and this recording
        // delivers nothing more until a new start.
        from = Math.max(from, microphone.deafUntil);
        if (from === Infinity) return;
        const noise = microphone.isGated ? 0 : OWN_NOISE;
        const heard = hearInRoom(from).map((sample) =>
          outputDevice.isTaken ? 0 : sample + noise * (Math.random() - 0.5),
        );
        from += heard.length;
        // Android treats another microphone as if it had the sample rate of the first one.
        this.#take(heard, isIos ? 1 : microphone.rate / rateAtStart);
        // Without a wanted format nothing is emitted here, and the samples gather until stop.
        this.#emit(this.#wanted?.bufferLength ?? Infinity);
      });
      return success;
    });

  stop = () =>
    onThread(STOP_MS, () => {
      if (!this.#stopListening) return failure("Recorder is not in recording state.");
      this.#stopListening();
      this.#stopListening = undefined;
      microphone.recorder = undefined;
      // The rest that doesn't fill a buffer is delivered, too, from another thread than this result.
      machine.setTimeout(() => this.#emit(this.#samples.length), 2);
      return { ...success, paths: [], size: 0, duration: 0 };
    });

  #take(heard: Float32Array, share: number): void {
    // The distance between two reads in the room's sound. If 16,000 Hz is wanted and the
    // microphone's rate falls from 48,000 to 16,000, the share is 1/3 and the step 3, so a third
    // as many samples result.
    const step = ROOM_RATE / this.#rate / share;
    for (; this.#place < heard.length; this.#place += step)
      this.#samples.push(sampleAt(heard, this.#place)!);
    // Carries the overshoot into the next chunk: with 160 samples and step 3, the place stops at
    // 162 and goes on at 2.
    this.#place -= heard.length;
  }

  get #rate(): number {
    return this.#wanted?.sampleRate ?? ROOM_RATE;
  }

  #emit(length: number): void {
    // The check for a positive length keeps an empty remainder from looping forever.
    while (length > 0 && this.#samples.length >= length) {
      const samples = Float32Array.from(this.#samples.splice(0, length));
      // The time of the buffer's first sample in seconds: after 3200 samples at 16,000 Hz it is
      // 0.2.
      const when = this.#emitted / this.#rate;
      this.#emitted += length;
      this.#ready.dispatch({
        buffer: AudioBufferHalf.of(samples, this.#rate),
        numFrames: length,
        when,
      });
    }
  }
}
