import { files } from "#/platform/files";
import type { AudioCapture, Capture, CaptureOptions } from "#/platform/audioCapture/types";
import type { Play } from "#/platform/audioPlayback/types";
import { type Cue, drawCue } from "#/platform/conversationAudio/cues";
import type { Loudspeaker } from "#/platform/loudspeaker/types";
import { joinBytes } from "#/platform/pcm/frames";
import { pcmLevel } from "#/platform/pcm/samples";
import { toWav } from "#/platform/pcm/wav";
import { wait } from "#/platform/scheduling/wait";
import { cancellation } from "#/platform/speechStream/cancellation";
import { createVoice, type VoiceTurn } from "#/platform/voice/voice";

export const FRAME_MS = 20;
const FRAME_SAMPLES = 16 * FRAME_MS;
const WORD_MS = 300;
/** Loudness has the scale of `pcmLevel`. */
export const PERSON = 1440;
const PHONE = 3000;
/** A sample with the loudness of the phone. */
const PHONE_SAMPLE = Math.round(PHONE * Math.sqrt(3));
const SPEECH_RATE = 24_000;
const MOST_TEXT = 2000;
const FAINTEST_WORD = 150;
/** Louder sound is cut off: a sample has 16 bits. */
const LOUDEST = 18_900;
/** The loudness of speech from frame to frame, measured on a spoken sentence. */
const syllables = [
  0.4, 1.5, 2.5, 3, 2.7, 1.3, 0.2, 0.2, 0.2, 0.5, 0.9, 1.4, 1.5, 1.2, 1.2, 0.9, 0.7, 0.4, 0.3, 0.2,
  0.2, 0.3, 0.5, 0.4, 0.4, 1.1, 2, 1.2, 1, 0.8, 0.6, 0.6, 0.5, 0.3,
];

export interface Word {
  text: string;
  speaker: number;
  from: number;
  to: number;
  /** The number of its frames in which no other word was louder. */
  clearFrames: number;
}

/** A sound that the phone has played. `to` is Infinity until it ends. */
interface Spoken {
  /** The text, the name of a cue, or the address of a sound. */
  what: string;
  from: number;
  to: number;
  isWhole: boolean;
}

interface Sound {
  from: number;
  to: number;
  level: number;
  isVoice: boolean;
  word?: Word;
}

interface OpenMicrophone {
  options: CaptureOptions;
  frames: Uint8Array<ArrayBuffer>[];
  kept: Uint8Array<ArrayBuffer>[];
}

export interface Acoustics {
  /** The loudness without speech. */
  hum?: number;
  /** By how many decibels the phone's own sound is fainter in its microphone. Undefined: it isn't heard there. */
  phoneDb?: number;
  /** The delay of that sound, as with Bluetooth. */
  phoneDelayMs?: number;
}

/**
 * A room with people and a phone, for tests with fake timers. Its microphone records the people and the phone itself.
 * `ScriptedRecognizer` reads the words from that sound.
 */
export class ScriptedRoom {
  readonly voice = createVoice();
  readonly spoken: Spoken[] = [];
  /** The number of open microphones. */
  open = 0;
  /** Replace it to refuse the microphone, or to delay its opening. */
  onOpen: () => Promise<void> = () => wait(100);
  readonly #beganAt = Date.now();
  /** The loudest word of each frame, by the frame's number. */
  readonly #words: (Word | undefined)[] = [];
  #sounds: Sound[] = [];
  #isLostUntil = 0;
  readonly #microphones = new Set<OpenMicrophone>();
  readonly #timer = setInterval(() => this.#passFrame(), FRAME_MS);

  constructor(private readonly acoustics: Acoustics = {}) {}

  /** Says one word after the other, beginning now. */
  say(words: string, { speaker = 0, level = PERSON, wordMs = WORD_MS } = {}): Word[] {
    let to = Date.now();
    return words.split(" ").map((text) => {
      const from = to;
      to += wordMs;
      const word = { text, speaker, from, to, clearFrames: 0 };
      this.#sounds.unshift({ from, to, level, isVoice: true, word });
      return word;
    });
  }

  /** A cough, an alarm, or speech that the hub doesn't understand. */
  makeNoise(ms: number, level: number, isVoice = false): void {
    this.#sounds.push({ from: Date.now(), to: Date.now() + ms, level, isVoice });
  }

  /** Another microphone takes over, which the app has to open. With `isTaken` a phone call uses the microphone. */
  interruptMicrophone(isTaken = false): void {
    for (const { options } of this.#microphones) options.onInterrupted?.(isTaken);
  }

  /** The microphone delivers nothing for this time, without an error. */
  loseSound(ms: number): void {
    this.#isLostUntil = Date.now() + ms;
  }

  close(): void {
    clearInterval(this.#timer);
  }

  /** Reads the word in a frame of sound, and the frame's time. */
  identify(frame: Uint8Array): { word?: Word; at: number } {
    let index = 0;
    for (let bit = 0; bit < 24; bit += 1) index |= (frame[2 * bit]! & 1) << bit;
    return { word: this.#words[index], at: this.#beganAt + (index + 1) * FRAME_MS };
  }

  readonly microphone: AudioCapture = {
    permission: async () => "granted",
    requestPermission: async () => "granted",
    preload: () => {},
    start: async (options) => {
      await this.onOpen();
      if (options.signal?.aborted) throw cancellation();
      return this.#openMicrophone(options);
    },
  };

  readonly loudspeaker: Loudspeaker = {
    wake: async () => {},
    open: async (rate, _speed, turn) => {
      let [what, length, squares] = ["", 0, 0];
      return {
        write: (piece) => {
          what ||= nameOf(piece);
          length += piece.length;
          for (const sample of piece) squares += sample ** 2;
        },
        finish: () =>
          this.#sound(what, (1000 * length) / rate, turn, 32_768 * Math.sqrt(squares / length / 3)),
        stop: () => {},
      };
    },
  };

  /** Plays any file or address as a second of speech. */
  readonly play: Play = async (source, turn, { onStarted } = {}) => {
    onStarted?.();
    await this.#sound(String(source), 1000, turn);
    if (turn.signal.aborted) throw cancellation();
  };

  /** The phone speaks a text. Completes when it ends or is interrupted. */
  speak(text: string, turn: VoiceTurn): Promise<void> {
    return this.#sound(text, speechMs(text), turn);
  }

  async #sound(what: string, ms: number, turn: VoiceTurn, level = PHONE): Promise<void> {
    const { phoneDb = Infinity, phoneDelayMs = 0 } = this.acoustics;
    const spoken: Spoken = { what, from: Date.now(), to: Infinity, isWhole: false };
    this.spoken.push(spoken);
    const from = Date.now() + phoneDelayMs;
    const heard = level * 10 ** (-phoneDb / 20);
    const isVoice = !cues.some(({ name }) => name === what);
    const word =
      isVoice && heard > FAINTEST_WORD
        ? { text: "phone", speaker: -1, from, to: from + WORD_MS, clearFrames: 0 }
        : undefined;
    const sound: Sound = { from, to: from + ms, level: heard, isVoice, word };
    this.#sounds.push(sound);
    await new Promise<void>((resolve) => {
      const timer = setTimeout(resolve, ms);
      turn.signal.addEventListener("abort", () => {
        clearTimeout(timer);
        resolve();
      });
      if (turn.signal.aborted) resolve();
    });
    spoken.to = Date.now();
    spoken.isWhole = !turn.signal.aborted;
    sound.to = Math.min(sound.to, Date.now() + phoneDelayMs);
  }

  #openMicrophone(options: CaptureOptions): Capture {
    const microphone: OpenMicrophone = { options, frames: [], kept: [] };
    this.#microphones.add(microphone);
    this.open += 1;
    const release = () => {
      if (this.#microphones.delete(microphone)) this.open -= 1;
    };
    return {
      stop: async () => {
        this.#handOver(microphone);
        release();
        if (options.wavPath) await files.write(options.wavPath, toWav(microphone.kept));
      },
      cancel: async () => release(),
    };
  }

  #passFrame(): void {
    const now = Date.now() - FRAME_MS;
    this.#sounds = this.#sounds.filter(({ to }) => to > now);
    const sounds = this.#sounds.filter(({ from }) => from <= now);
    const levels = sounds.map(({ from, level, isVoice }) => {
      const at = Math.floor((now + (from % 7) * 100) / FRAME_MS) % syllables.length;
      return isVoice ? level * syllables[at]! : level;
    });
    const level = Math.hypot(this.acoustics.hum ?? 5, ...levels);
    const [loudest] = sounds.filter(({ word }) => word).sort((a, b) => b.level - a.level);
    if (loudest?.word) loudest.word.clearFrames += 1;
    const index = this.#words.push(loudest?.word) - 1;
    if (now < this.#isLostUntil) return;
    for (const microphone of this.#microphones) {
      microphone.frames.push(drawFrame(level, index));
      const { chunkMs = 100 } = microphone.options;
      if (microphone.frames.length * FRAME_MS >= chunkMs) this.#handOver(microphone);
    }
  }

  #handOver({ options, frames, kept }: OpenMicrophone): void {
    if (frames.length === 0) return;
    const pcm = joinBytes(frames.splice(0)) as Uint8Array<ArrayBuffer>;
    if (options.wavPath) kept.push(pcm);
    options.onChunk({ pcm, level: pcmLevel(pcm) });
  }
}

function drawFrame(level: number, index: number): Uint8Array<ArrayBuffer> {
  const samples = new Int16Array(FRAME_SAMPLES).fill(
    Math.round((Math.min(level, LOUDEST) * Math.sqrt(3)) / 2) * 2,
  );
  for (let bit = 0; bit < 24; bit += 1) samples[bit]! += (index >> bit) & 1;
  return new Uint8Array(samples.buffer);
}

const cues = (["resume", "stop-good", "stop-bad"] satisfies Cue[]).map((name) => ({
  name,
  samples: drawCue(name),
}));

export const speechMs = (text: string): number => 800 + 150 * text.split(" ").length;

/** Makes speech of a text, in 24 kHz PCM. The loudspeaker reads the text from it. */
export function drawSpeech(text: string): Uint8Array<ArrayBuffer> {
  const samples = new Int16Array((SPEECH_RATE * speechMs(text)) / 1000).fill(PHONE_SAMPLE);
  for (const [at, byte] of new TextEncoder().encode(text).entries()) samples[at]! += byte;
  return new Uint8Array(samples.buffer);
}

function nameOf(samples: Float32Array): string {
  const cue = cues.find((other) => other.samples.every((sample, at) => sample === samples[at]));
  if (cue) return cue.name;
  const bytes = [...samples.subarray(0, MOST_TEXT)].map(
    (sample) => Math.round(sample * 32_768) - PHONE_SAMPLE,
  );
  return new TextDecoder().decode(Uint8Array.from(bytes.slice(0, bytes.indexOf(0))));
}
