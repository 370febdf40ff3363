import type { AudioCapture } from "#/platform/audioCapture/types";
import { watchForHoles } from "#/platform/audioCapture/watchForHoles";
import { BYTES_PER_MS } from "#/platform/pcm/samples";
import { wait } from "#/platform/scheduling/wait";
import { type Acoustics, FRAME_MS, PERSON, ScriptedRoom, type Word } from "#/testing/ScriptedRoom";
import type { HubHabits } from "./HubHabits";
import { Line } from "./Line";

const WORD_MS = 300;
/** At the next bed, 12 dB fainter. */
const NEIGHBOUR = PERSON / 4;
const ALARM = 900;

export interface Air extends Acoustics {
  /** Talks on. The hub may write that down. */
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
  /** Its speaker had waited until people are heard, and nothing went wrong. */
  isPatient: boolean;
}

/** One way of conversing, as people see it. */
export interface Way {
  /** One person speaks from one press to the next, and is told only then what is missing. */
  isTurn?: boolean;
  /** What was said is spoken in the other language. */
  speaks: boolean;
  /** From the last word to the voice, at the soonest. */
  pauseMs?: number;
  /** The app waits for that silence, not the hub. */
  endsTurns?: boolean;
  start(): Promise<unknown>;
  /** The button. Completes when all is over. */
  stop(): Promise<unknown>;
  isListening(): boolean;
  /** Whatever counts as what somebody said. */
  getTexts(): string[];
  /** How many notices have come that something is missing. */
  countNotices(): number;
  /** Somebody is asked to say it again, until the next words. */
  isAsking?(): boolean;
  /** Plays the first sentence again. */
  replay?(): unknown;
  /** Throws away what is being said. */
  discard?(): unknown;
}

/** Thrown by people who leave because nobody hears them. */
export const gone = new Error("gone");

/** One conversation, and the truth about it. */
export class Ward {
  readonly room: ScriptedRoom;
  readonly microphone: AudioCapture;
  readonly line: Line;
  readonly way: Way;
  readonly sentences: Sentence[] = [];
  readonly notices: Span[] = [];
  /** When the hub asked for a voice. */
  readonly requests: { at: number; text: string }[] = [];
  /** When the sound that reached the hub had sounded. */
  readonly heardAt: number[] = [];
  stoppedAt = Infinity;
  lastTextAt = 0;
  /** Said while the screen told that nobody listens. */
  readonly overlooked = new Set<Word>();
  /** Nobody was heard any more, nor told why. */
  isStuck = false;
  /** What is said from now on is to be spoken. */
  wantsVoices: boolean;
  /** Last. */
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

  /** Milliseconds of speech, then of a pause, then of speech and so on. */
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

  /** People see and hear when they are listened to, and leave when it doesn't come to that. */
  async whenHeard(since = 0): Promise<void> {
    const isHeard = () =>
      (this.heardAt.at(-1) ?? 0) > Math.max(since, Date.now() - 300) && this.way.isListening();
    if (await this.until(isHeard, 25_000)) return;
    this.isStuck = this.notices.length === 0;
    throw gone;
  }

  /** Completes when all said so far was spoken, or somebody has to say it again. Gives when the voice ended. */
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

/** They tell nothing of holes, so the app has to find them. */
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
