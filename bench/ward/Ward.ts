import type { AudioCapture } from "#/platform/audioCapture/types";
import { watchForHoles } from "#/platform/audioCapture/watchForHoles";
import { BYTES_PER_MS } from "#/platform/pcm/samples";
import { wait } from "#/platform/scheduling/wait";
import { type Acoustics, FRAME_MS, PERSON, ScriptedRoom, type Word } from "#/testing/ScriptedRoom";
import type { HubHabits } from "./HubHabits";
import { Line } from "./Line";

const WORD_MS = 300;
/** Somebody at the next bed, 12 dB fainter. */
const NEIGHBOUR = PERSON / 4;
const ALARM = 900;

export interface Air extends Acoustics {
  /** Somebody talks on at the next bed. The hub sends texts of it, or not. */
  neighbour?: "unwritten" | "written";
  /** Alarms and coughs, one of each every 3 s. */
  alarms?: boolean;
}

interface Span {
  from: number;
  to: number;
}

export interface Sentence extends Span {
  words: Word[];
  /** The speaker began while the app listened, and nothing disturbed the sentence. */
  isPatient: boolean;
}

/** A kind of conversation in the app, as its users see it. */
export interface Way {
  /** One person speaks between two presses of a button, and sees only then whether something is missing. */
  isTurn?: boolean;
  /** Translations are played. */
  speaks: boolean;
  /** The shortest time from the last word to the translation's playback. */
  pauseMs?: number;
  /** The app decides when a turn ends, not the hub. */
  endsTurns?: boolean;
  start(): Promise<unknown>;
  /** Presses the stop button. Completes when everything has ended. */
  stop(): Promise<unknown>;
  isListening(): boolean;
  /** The final texts. */
  getTexts(): string[];
  /** The number of notices so far that something is missing. */
  countNotices(): number;
  /** The screen asks for a sentence again. */
  isAsking?(): boolean;
  /** Plays the first sentence again. */
  replay?(): unknown;
  /** Discards the current sentence. */
  discard?(): unknown;
}

/** Thrown when the app doesn't listen for so long that people give up. */
export const gone = new Error("gone");

/** Plays one conversation, and records what was said, played and shown. */
export class Ward {
  readonly room: ScriptedRoom;
  readonly microphone: AudioCapture;
  readonly line: Line;
  readonly way: Way;
  readonly sentences: Sentence[] = [];
  readonly notices: Span[] = [];
  /** When the hub requested the playback of a translation, or had sent its speech. */
  readonly requests: { at: number; text: string }[] = [];
  /** The times of the sound that has reached the hub. */
  readonly heardAt: number[] = [];
  stoppedAt = Infinity;
  lastTextAt = 0;
  /** Words said while the screen showed that the app doesn't listen. */
  readonly overlooked = new Set<Word>();
  /** The app stopped listening for good without a notice. */
  isStuck = false;
  /** Translations are expected to be played. */
  wantsVoices: boolean;
  /** The screen when it was read last. */
  #read = { count: 0, isAsking: false, text: "" };
  readonly #timers: ReturnType<typeof setInterval>[] = [];

  constructor(
    { neighbour, alarms, ...acoustics }: Air,
    readonly habits: HubHabits,
    createWay: (ward: Ward) => Way,
  ) {
    const room = new ScriptedRoom(acoustics);
    this.room = room;
    this.microphone = asOnPhones(room.microphone);
    this.line = new Line(habits.answerMs);
    this.way = createWay(this);
    this.wantsVoices = this.way.speaks;
    const every = (ms: number, task: () => void) => this.#timers.push(setInterval(task, ms));
    if (neighbour === "unwritten") every(1000, () => room.makeNoise(600, NEIGHBOUR, true));
    if (neighbour === "written")
      every(1000, () => void room.say("other words", { speaker: 2, level: NEIGHBOUR }));
    if (alarms) {
      every(3000, () => room.makeNoise(250, ALARM));
      every(3100, () => room.makeNoise(200, PERSON, true));
    }
    every(100, () => this.#readScreen());
  }

  /** `length` has the milliseconds of speech, of a pause, of speech and so on. */
  async say(length: number[], { level = PERSON, speaker = 0, isPatient = true } = {}) {
    const { outage, playback } = this.habits;
    const said: Sentence = { words: [], from: Date.now(), to: Infinity, isPatient };
    if (outage || playback === "missing") said.isPatient = false;
    const number = this.sentences.push(said);
    if (number === 2 && outage) void wait(500).then(() => this.line.fail(outage));
    for (const [at, ms] of length.entries()) {
      if (at % 2 === 0) {
        const count = Math.max(1, Math.round(ms / WORD_MS));
        const words = Array.from({ length: count }, (_, n) => `w${number}.${at}.${n}`);
        const spoken = this.room.say(words.join(" "), { speaker, level, wordMs: ms / count });
        said.words.push(...spoken);
        if (!this.way.isListening()) for (const word of spoken) this.overlooked.add(word);
      }
      await wait(ms);
    }
    said.to = Date.now();
  }

  async until(isSo: () => boolean, limitMs: number): Promise<boolean> {
    for (const end = Date.now() + limitMs; Date.now() < end; await wait(FRAME_MS))
      if (isSo()) return true;
    return false;
  }

  /** Waits until the app listens. Throws `gone` after 25 s. */
  async whenHeard(since = 0): Promise<void> {
    const isHeard = () =>
      (this.heardAt.at(-1) ?? 0) > Math.max(since, Date.now() - 300) && this.way.isListening();
    if (await this.until(isHeard, 25_000)) return;
    this.isStuck = this.notices.length === 0;
    throw gone;
  }

  /** Waits until the last sentence's translation was played, or has to be repeated. Returns the end of the playback. */
  async whenSpoken(): Promise<number> {
    const { words, from, to } = this.sentences.at(-1)!;
    const find = () => this.room.spoken.find(({ what }) => what.includes(words.at(-1)!.text));
    const isAsked = () =>
      Date.now() > to + 4000 && this.notices.some((notice) => notice.to >= from);
    await this.until(() => (find()?.to ?? Infinity) < Infinity || isAsked(), 40_000);
    return find()?.to ?? 0;
  }

  async stop(): Promise<void> {
    if (this.stoppedAt < Infinity) return;
    this.stoppedAt = Date.now();
    await this.way.stop();
    this.#readScreen();
  }

  close(): void {
    for (const timer of this.#timers) clearInterval(timer);
    this.room.close();
  }

  #readScreen(): void {
    const now = Date.now();
    const { notices, way } = this;
    const [count, isAsking, text] = [way.countNotices(), !!way.isAsking?.(), way.getTexts().join()];
    if (this.#read.isAsking) notices.at(-1)!.to = now;
    if (count > this.#read.count || (isAsking && !this.#read.isAsking))
      notices.push({ from: now, to: now });
    if (text !== this.#read.text) this.lastTextAt = now;
    this.#read = { count, isAsking, text };
  }
}

/** Phones don't report gaps in the sound, so the app has to find them. */
function asOnPhones(microphone: AudioCapture): AudioCapture {
  return {
    ...microphone,
    start: async ({ onChunk, ...options }) => {
      const holes = watchForHoles(() => options.onInterrupted?.(false));
      const capture = await microphone.start({
        ...options,
        onChunk: (chunk) => {
          holes.hear(chunk.pcm.length / BYTES_PER_MS);
          onChunk(chunk);
        },
      });
      holes.begin(0);
      const end = (how: "stop" | "cancel") => async () => {
        const findHole = holes.end();
        await capture[how]();
        if (how === "stop") findHole();
      };
      return { stop: end("stop"), cancel: end("cancel") };
    },
  };
}
