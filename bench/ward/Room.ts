import type { AudioCapture, Capture, CaptureOptions } from "#/platform/audioCapture/types";
import type { Loudspeaker } from "#/platform/loudspeaker/types";
import { wait } from "#/platform/scheduling/wait";
import { cancellation } from "#/platform/speechStream/cancellation";
import { createVoice, type VoiceTurn } from "#/platform/voice/voice";

export const FRAME_MS = 20;
const FRAME_SAMPLES = 320;
/** The scale is that of `pcmLevel`. */
export const VOICE = 1440;
const PHONE_VOICE = 3000;
const NEIGHBOUR = VOICE / 4;
const ALARM = 900;
/** How loud a voice is from one frame to the next, measured on a spoken sentence. */
const syllables = [
  0.4, 1.5, 2.5, 3, 2.7, 1.3, 0.2, 0.2, 0.2, 0.5, 0.9, 1.4, 1.5, 1.2, 1.2, 0.9, 0.7, 0.4, 0.3, 0.2,
  0.2, 0.3, 0.5, 0.4, 0.4, 1.1, 2, 1.2, 1, 0.8, 0.6, 0.6, 0.5, 0.3,
];

/** What the microphone hears beside those who speak to it. */
export interface Air {
  hum?: number;
  /** Talks on at the next bed, 12 dB fainter. The hub may write that down. */
  neighbour?: "unwritten" | "written";
  /** So much fainter the microphone hears the phone itself. Missing: not at all. */
  phoneDb?: number;
  phoneDelayMs?: number;
  /** Short, loud, and again every 3 s. */
  alarms?: boolean;
}

/** `sentence`: who said it; none of a neighbour or of the phone. */
export interface Word {
  text: string;
  frames: number;
  sentence?: number;
  /** When its speaker began, or went on after a pause. */
  from?: number;
  /** In so many of its frames nobody else was louder. */
  clear?: number;
}
interface Sound {
  from: number;
  to: number;
  level: number;
  isTone?: boolean;
  word?: Word;
}

/** One room with a phone in it. Each frame of its sound carries its number, by which a hub finds what it could hear. */
export class Room implements AudioCapture {
  readonly voice = createVoice();
  readonly #words: (Word | undefined)[] = [];
  readonly #beganAt = Date.now();
  #sounds: Sound[] = [];
  #captures = new Set<{ options: CaptureOptions; frames: Uint8Array[]; levels: number[] }>();
  #timer = setInterval(() => this.#hear(), FRAME_MS);

  constructor(private readonly air: Air) {}

  /** Says it word by word. Gives when it began. */
  async say(words: { word?: Word; ms: number }[], level: number): Promise<number> {
    const began = Date.now();
    let from = began;
    let runFrom: number | undefined;
    for (const { word, ms } of words) {
      runFrom = word && (runFrom ?? from);
      if (word) {
        word.from = runFrom;
        this.#sounds.unshift({ from, to: from + ms, level, word });
      }
      from += ms;
    }
    await wait(from - began);
    return began;
  }

  /** The phone's own sound. Without a level it speaks. */
  async play(ms: number, turn: VoiceTurn, cueLevel?: number): Promise<void> {
    const { phoneDb = Infinity, phoneDelayMs = 0 } = this.air;
    const from = Date.now() + phoneDelayMs;
    const heard = (cueLevel ?? PHONE_VOICE) * 10 ** (-phoneDb / 20);
    const word = heard > 150 && cueLevel === undefined ? { text: "phone", frames: 15 } : undefined;
    const sound = { from, to: from + ms, level: heard, word, isTone: cueLevel !== undefined };
    this.#sounds.push(sound);
    await new Promise<void>((resolve) => {
      turn.signal.addEventListener("abort", () => {
        sound.to = Math.min(sound.to, Date.now() + phoneDelayMs);
        resolve();
      });
      setTimeout(resolve, ms);
    });
  }

  readonly loudspeaker: Loudspeaker = {
    wake: async () => {},
    open: async (rate, _speed, turn) => {
      let [samples, squares] = [0, 0];
      return {
        write: (piece) => {
          samples += piece.length;
          for (const sample of piece) squares += sample ** 2;
        },
        finish: () =>
          this.play((samples / rate) * 1000, turn, 32_768 * Math.sqrt(squares / samples / 3)),
        stop: () => {},
      };
    },
  };

  /** What could be heard in a frame, and when. */
  identify(frame: Uint8Array): { word?: Word; at: number } {
    let index = 0;
    for (let bit = 0; bit < 24; bit += 1) index |= (frame[2 * bit]! & 1) << bit;
    return { word: this.#words[index], at: this.#beganAt + (index + 1) * FRAME_MS };
  }

  permission = async () => "granted" as const;
  requestPermission = async () => "granted" as const;
  preload = () => {};

  async start(options: CaptureOptions): Promise<Capture> {
    await wait(100);
    if (options.signal?.aborted) throw cancellation();
    const capture = { options, frames: [], levels: [] };
    this.#captures.add(capture);
    const end = async () => void this.#captures.delete(capture);
    return {
      stop: () => {
        this.#handOver(capture);
        return end();
      },
      cancel: end,
    };
  }

  /** Another microphone takes over: nothing is heard until the app has opened it. */
  changeMicrophone(): void {
    for (const { options } of this.#captures) options.onInterrupted?.(false);
  }

  close(): void {
    clearInterval(this.#timer);
  }

  #hear(): void {
    const now = Date.now() - FRAME_MS;
    const { hum = 5, neighbour, alarms } = this.air;
    this.#sounds = this.#sounds.filter(({ to }) => to > now);
    const sounds = this.#sounds.filter(({ from }) => from <= now);
    if (neighbour && now % 1000 < 600) {
      const word = neighbour === "written" ? neighbourWords[Math.floor(now / 300) % 9] : undefined;
      sounds.push({ from: 3, to: now, level: NEIGHBOUR, word });
    }
    if (alarms && now % 3000 < 250) sounds.push({ from: now, to: now, level: ALARM, isTone: true });
    const levels = sounds.map(({ from, level, isTone }) => {
      const at = Math.floor((now + (from % 7) * 100) / FRAME_MS) % syllables.length;
      return isTone ? level : level * syllables[at]!;
    });
    const level = Math.hypot(hum, ...levels);
    const word = sounds.find((sound) => sound.word)?.word;
    if (word) word.clear = (word.clear ?? 0) + 1;
    const index = this.#words.push(word) - 1;
    for (const capture of this.#captures) {
      capture.frames.push(drawFrame(level, index));
      capture.levels.push(level);
      const { chunkMs = 100 } = capture.options;
      if (capture.frames.length * FRAME_MS >= chunkMs) this.#handOver(capture);
    }
  }

  #handOver(capture: { options: CaptureOptions; frames: Uint8Array[]; levels: number[] }): void {
    const frames = capture.frames.splice(0);
    const levels = capture.levels.splice(0);
    if (frames.length === 0) return;
    const pcm = new Uint8Array(Buffer.concat(frames));
    capture.options.onChunk({ pcm, level: Math.hypot(...levels) / Math.sqrt(levels.length) });
  }
}

const neighbourWords = Array.from({ length: 9 }, (_, n) => ({ text: `other${n}`, frames: 15 }));

function drawFrame(level: number, index: number): Uint8Array {
  const samples = new Int16Array(FRAME_SAMPLES).fill(Math.round((level * Math.sqrt(3)) / 2) * 2);
  for (let bit = 0; bit < 24; bit += 1) samples[bit]! += (index >> bit) & 1;
  return new Uint8Array(samples.buffer);
}
