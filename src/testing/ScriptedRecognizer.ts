import { joinBytes, splitPcmFrames } from "#/platform/pcm/frames";
import { FRAME_MS, type ScriptedRoom, type Word } from "./ScriptedRoom";

const MOST_WORDS = 60;
/** After this time without sound a sentence is final. */
const IDLE_MS = 1500;

export interface RecognizedText {
  text: string;
  isFinal: boolean;
  speaker: number;
  /** In the sound that the recognizer has received. */
  offsetMs: number;
  durationMs: number;
}

interface Habits {
  /** This much silence ends a sentence. */
  pauseMs: number;
  /** So many words end it too, even without a pause. */
  mostWords?: number;
  /** It recognizes a word only after so much more sound. */
  lagMs?: number;
}

/** Recognizes the room's words in the sound that it receives. A third of a word's sound is enough. */
export class ScriptedRecognizer {
  #rest: Uint8Array = new Uint8Array();
  #heardMs = 0;
  /** The number of frames received of each word. */
  readonly #frames = new Map<Word, number>();
  #sentence: Word[] = [];
  #sentenceAtMs = 0;
  #quietMs = 0;
  #idle?: ReturnType<typeof setTimeout>;
  /** The words of the frames that it hasn't recognized yet. */
  readonly #waiting: (Word | undefined)[] = [];

  constructor(
    private readonly room: ScriptedRoom,
    private readonly habits: Habits,
    private readonly tell: (text: RecognizedText) => void,
    /** Called for each frame, with the time at which it was recorded. */
    private readonly onSound: (at: number) => void = () => {},
  ) {}

  /** 16 kHz PCM. */
  hear(pcm: Uint8Array): void {
    const { frames, remainder } = splitPcmFrames(joinBytes([this.#rest, pcm]));
    this.#rest = remainder;
    for (const frame of frames) {
      const { word, at } = this.room.identify(frame);
      this.onSound(at);
      this.#waiting.push(word);
      if (this.#waiting.length * FRAME_MS > (this.habits.lagMs ?? 0))
        this.#hearFrame(this.#waiting.shift());
    }
    clearTimeout(this.#idle);
    this.#idle = setTimeout(() => this.#end(), IDLE_MS);
  }

  /** Ends the current sentence. */
  finish(): void {
    for (const word of this.#waiting.splice(0)) this.#hearFrame(word);
    this.#end();
  }

  #end(): void {
    clearTimeout(this.#idle);
    if (this.#sentence.length > 0) this.#write(true);
    this.#sentence = [];
  }

  forget(): void {
    clearTimeout(this.#idle);
    this.#sentence = [];
  }

  #hearFrame(word: Word | undefined): void {
    this.#heardMs += FRAME_MS;
    if (!word) {
      this.#quietMs += FRAME_MS;
      if (this.#quietMs >= this.habits.pauseMs) this.#end();
      return;
    }
    this.#quietMs = 0;
    const heard = (this.#frames.get(word) ?? 0) + 1;
    this.#frames.set(word, heard);
    const frames = Math.round((word.to - word.from) / FRAME_MS);
    // The phone's own speech lasts longer than its word, which is then repeated.
    if (heard % frames !== Math.ceil(frames / 3) % frames) return;
    // Another speaker starts a new sentence.
    if (this.#sentence[0] && this.#sentence[0].speaker !== word.speaker) this.#end();
    if (this.#sentence.length === 0) this.#sentenceAtMs = this.#heardMs - heard * FRAME_MS;
    this.#sentence.push(word);
    this.#write(false);
    if (this.#sentence.length >= (this.habits.mostWords ?? MOST_WORDS)) this.#end();
  }

  #write(isFinal: boolean): void {
    this.tell({
      text: this.#sentence.map(({ text }) => text).join(" "),
      isFinal,
      speaker: this.#sentence[0]!.speaker,
      offsetMs: this.#sentenceAtMs,
      durationMs: this.#heardMs - this.#quietMs - this.#sentenceAtMs,
    });
  }
}
