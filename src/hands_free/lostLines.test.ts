import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#/platform/scheduling/clock";
import { ScriptedConversation } from "./ScriptedConversation";

const STEP_MS = 40;
const WORD_MS = 240;
const OUTAGE_MS = 400;
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** Each sentence is a list of words, and each word a sound of its own. */
const sentences = [[1, 2, 3, 4], [5, 6, 7], [8, 9, 10, 11], [12]];
const all = sentences.flat();
const COUGH = 99;
const speech: [sound: number, ms: number][] = [
  [COUGH, 200],
  [0, 600],
  ...all.slice(0, 7).map((word): [number, number] => [word, WORD_MS]),
  [0, 800],
  ...all.slice(7, 11).map((word): [number, number] => [word, WORD_MS]),
  [0, 600],
  [12, WORD_MS],
];

interface Habits {
  lateMs: number;
  /** Ends a sentence with its last word, also when somebody speaks on. */
  endsInMidSpeech?: boolean;
  /** Tells nothing before it has ended a sentence. */
  tellsWholeOnly?: boolean;
  /** Cuts the line once more, so long after the first time. */
  cutsAgainMs?: number;
}

/** Understands each word that reaches it. A new line knows nothing of what the one before it has heard. */
class CutOffHub {
  isCutOff = false;
  #lines = 0;
  #stream: unknown[] = [];
  #read = 0;
  #words: number[] = [];
  #silentMs = 0;
  #turns = 0;

  constructor(
    private readonly script: ScriptedConversation,
    private readonly habits: Habits,
  ) {}

  cutOff(): void {
    this.isCutOff = true;
    this.#lines += 1;
    this.#words = [];
  }

  listen(): void {
    const stream = this.script.hub.uploads.at(-1) ?? [];
    if (stream !== this.#stream) this.#read = 0;
    this.#stream = stream;
    const items = stream.slice(this.#read).filter((item) => item !== "end");
    this.#read = stream.length;
    if (!this.isCutOff) for (const item of items) this.#hear(atob(String(item)).charCodeAt(0));
  }

  #hear(sound: number): void {
    const word = sound === COUGH ? 0 : sound;
    this.#silentMs = word > 0 ? 0 : this.#silentMs + 20;
    const last = this.#words.at(-1);
    if (word === last) return;
    const hasEnded = sentences.some((sentence) => sentence.at(-1) === last);
    if (this.#silentMs >= 300 || (this.habits.endsInMidSpeech && hasEnded)) this.#endSentence();
    if (word === 0) return;
    this.#words.push(word);
    const text = this.#words.join(" ");
    if (!this.habits.tellsWholeOnly) this.#tell(() => this.script.recognize(text));
  }

  #endSentence(): void {
    const text = this.#words.join(" ");
    this.#words = [];
    this.#turns += 1;
    const turnId = `t${this.#turns}`;
    if (text) this.#tell(() => this.script.finalize(turnId, text));
  }

  #tell(say: () => void): void {
    const line = this.#lines;
    clock.after(this.habits.lateMs, () => line === this.#lines && say());
  }
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** The app learns of the cut only after a while. Gives what people read, and whether somebody has to say it again. */
async function talk(habits: Habits, cutAt: number, unnoticedMs: number) {
  const script = new ScriptedConversation(clock);
  script.changeSettings({ autoplay: false });
  const close = script.conversation.open({ recognizerMode: "conversation_transcriber" });
  void script.conversation.start();
  await pass(600);
  const hub = new CutOffHub(script, habits);
  const loseLine = (at: number) => {
    clock.after(at, () => hub.cutOff());
    clock.after(at + unnoticedMs, () => script.hub.lose());
    clock.after(at + unnoticedMs + OUTAGE_MS, () => {
      hub.isCutOff = false;
      script.hub.comeBack();
    });
  };
  loseLine(cutAt);
  if (habits.cutsAgainMs) loseLine(cutAt + unnoticedMs + habits.cutsAgainMs);
  let isAsked = false;
  for (const [sound, ms] of [...speech, [0, 2 * unnoticedMs + 6000] as const])
    for (let passed = 0; passed < ms; passed += STEP_MS) {
      // Between two words one hears the room.
      await script.hear(STEP_MS, pass, sound && (passed === 0 ? 100 : 1000), sound);
      hub.listen();
      isAsked ||= script.conversation.state.get().hasMissedAnswer;
    }
  const { turns } = script.conversation.state.get();
  close();
  await pass(8000);
  const read = turns
    .filter(({ bubbleState }) => bubbleState !== "failed")
    .flatMap(({ sourceText }) => sourceText.split(" ").map(Number));
  return { read, isAsked };
}

it.each<[string, Habits, isCertain: boolean]>([
  ["is prompt", { lateMs: 40 }, true],
  ["is late", { lateMs: 1000 }, true],
  ["ends sentences in mid-speech", { lateMs: 200, endsInMidSpeech: true }, false],
  ["answers at once, and is soon cut off again", { lateMs: 0, cutsAgainMs: 2000 }, false],
  ["tells only whole sentences", { lateMs: 400, tellsWholeOnly: true }, false],
])(
  "has each sentence written down once or asks for it again, whenever the line is cut, with a hub that %s",
  async (_habit, habits, isCertain) => {
    for (let cutAt = 200; cutAt < 7200; cutAt += 360)
      for (const unnoticedMs of [0, 7000]) {
        const { read, isAsked } = await talk(habits, cutAt, unnoticedMs);
        const missing = sentences.filter(
          (sentence) => !sentence.every((word) => read.includes(word)),
        );
        const moment = { cutAt, unnoticedMs, isAsked };
        expect({ ...moment, read }).toEqual({
          ...moment,
          read: sentences.filter((sentence) => !missing.includes(sentence)).flat(),
        });
        if (missing.length > 0 || isCertain)
          expect(moment).toEqual({ ...moment, isAsked: !isCertain });
      }
  },
);
