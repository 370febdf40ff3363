import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#/platform/scheduling/clock";
import { ScriptedConversation } from "./ScriptedConversation";

const STEP_MS = 40;
const PAUSE_MS = 300;
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** Writes down whatever reaches it: how much of which sentence. Asks for each turn to be spoken, one after the other. */
class WritingHub {
  readonly turns: string[] = [];
  #read = 0;
  #heard: number[] = [];
  #silenceMs = 0;
  #asked = 0;

  constructor(private readonly script: ScriptedConversation) {}

  listen(): void {
    const stream = this.script.hub.uploads.flat().filter((item) => item !== "end");
    for (const item of stream.slice(this.#read)) {
      const mark = atob(String(item)).charCodeAt(0);
      this.#silenceMs = mark === 0 ? this.#silenceMs + 20 : 0;
      if (mark > 0) this.#heard.push(mark);
      if (this.#heard.length > 0 && this.#silenceMs >= PAUSE_MS) this.#finish();
    }
    this.#read = stream.length;
    const done = this.script.sent("HandsFreePlaybackCompleted").length;
    if (this.#asked > done || !this.turns[this.#asked]) return;
    this.script.requestPlayback(`t${this.#asked}`);
    this.#asked += 1;
  }

  #finish(): void {
    const text = `${this.#heard[0]}: ${this.#heard.length * 20} ms`;
    this.script.tell("finalizing");
    this.script.finalize(`t${this.turns.length}`, text, { speakerId: `Guest-${this.#heard[0]}` });
    this.turns.push(text);
    this.#heard = [];
  }
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  ["a phone that the microphone doesn't hear", 0],
  ["one that it hears as loud as people", 1500],
])(
  "takes an answer whole or asks for it again, whenever it begins, beside %s",
  async (_case, ownLevel) => {
    for (let wait = 0; wait < 4000; wait += 160) {
      const script = new ScriptedConversation(clock);
      script.ownLevel = ownLevel;
      const close = script.conversation.open({ recognizerMode: "conversation_transcriber" });
      void script.conversation.start();
      const hub = new WritingHub(script);
      const hear = async (ms: number, mark: number) => {
        for (let passed = 0; passed < ms; passed += STEP_MS) {
          await script.hear(STEP_MS, pass, mark && 1000, mark);
          hub.listen();
        }
      };
      await hear(600, 0);
      await hear(800, 1);
      await hear(wait, 0);
      // "No, it hurts."
      await hear(320, 2);
      await hear(200, 0);
      await hear(800, 2);
      await hear(8000, 0);
      const isMissed = script.conversation.state.get().hasMissedAnswer;
      const answer = isMissed ? [] : ["2: 1120 ms"];
      const joined = wait < PAUSE_MS ? ["1: 1920 ms"] : ["1: 800 ms", ...answer];
      expect([wait, ...hub.turns]).toEqual([wait, ...joined]);
      close();
      await pass(10_000);
    }
  },
);
