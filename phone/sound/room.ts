// The sound around the phone: its loudspeaker, the speakers, and what its microphone hears of both.
import { kept } from "../machine/phone";

/** Samples per second. */
export const ROOM_RATE = 16_000;
/** The delay between the app's output and its sound. */
export const OUTPUT_DELAY_MS = 60;
const INPUT_DELAY_MS = 20;
const OWN_VOICE_SHARE = 0.03;

export const indexAt = (ms: number): number => Math.round((ms * ROOM_RATE) / 1000);

/** One source of sound, from the start of the journey. */
class Track {
  #samples = new Float32Array(60 * ROOM_RATE);
  length = 0;

  add(at: number, sound: ArrayLike<number>): void {
    const end = at + sound.length;
    if (end > this.#samples.length) {
      const longer = new Float32Array(2 * end);
      longer.set(this.#samples);
      this.#samples = longer;
    }
    for (let index = 0; index < sound.length; index += 1)
      this.#samples[at + index]! += sound[index]!;
    this.length = Math.max(this.length, end);
  }

  read(from: number, to: number): Float32Array {
    const sound = new Float32Array(to - from);
    sound.set(this.#samples.subarray(from, to));
    return sound;
  }
}

const room = kept("room", () => ({
  began: process.hrtime.bigint(),
  loudspeaker: new Track(),
  people: new Track(),
}));

/** Milliseconds since the start. */
export const now = (): number => Number(process.hrtime.bigint() - room.began) / 1e6;

export const playInRoom = (at: number, sound: ArrayLike<number>): void =>
  room.loudspeaker.add(at, sound);

/** The sound that has reached the microphone since this position. */
export function hearInRoom(from: number): Float32Array {
  const to = Math.max(from, indexAt(now() - INPUT_DELAY_MS));
  const own = room.loudspeaker.read(from, to);
  return room.people.read(from, to).map((sample, at) => sample + OWN_VOICE_SHARE * own[at]!);
}

/**
 * Plays noise as speech, 200 ms for each word: the server takes loud sound for speech, and the words from its script.
 */
export async function speak(text: string): Promise<void> {
  const ms = text.split(/\s+/).length * 200 + 200;
  const voice = Float32Array.from({ length: indexAt(ms) }, () => (Math.random() - 0.5) * 0.2);
  room.people.add(indexAt(now()), voice);
  await new Promise((resolve) => machine.setTimeout(resolve, ms));
}

export interface HeardSound {
  /** Without pauses for loading. */
  ms: number;
  /** The average frequency in hertz. */
  pitch: number;
}

const QUIET = 0.01;
/** A longer silence counts as a pause for loading. */
const GAP_SECONDS = 0.2;

/** Gives undefined for complete silence. */
export function describeSound(samples: Float32Array, rate: number): HeardSound | undefined {
  const from = samples.findIndex((sample) => Math.abs(sample) >= QUIET);
  const to = samples.findLastIndex((sample) => Math.abs(sample) >= QUIET);
  if (from < 0) return undefined;
  let waited = 0;
  for (let at = from, last = from; at <= to; at += 1)
    if (Math.abs(samples[at]!) >= QUIET) {
      if (at - last > GAP_SECONDS * rate) waited += at - last;
      last = at;
    }
  const seconds = (to - from + 1 - waited) / rate;
  const rises = samples.filter((sample, at) => at > 0 && sample >= 0 && samples[at - 1]! < 0);
  return { ms: Math.round(seconds * 1000), pitch: Math.round(rises.length / seconds) };
}

/** All sounds that the loudspeaker has played, in the order in which they ended. */
export const heardSounds: HeardSound[] = kept("heardSounds", () => []);
