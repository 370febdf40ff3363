import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#/platform/scheduling/clock";
import { ScriptedConversation } from "./ScriptedConversation";

const STEP_MS = 40;
const PAUSE_MS = 300;
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** Writes down whatever reaches it: how much of which sentence. Asks for each turn to be spoken, one after the other. */
class WritingHub {
  readonly turns: string[] = [];
  readonly #streams: { read: number; heard: number[]; silenceMs: number }[] = [];
  #asked = 0;

  constructor(private readonly script: ScriptedConversation) {}

  listen(): void {
    for (const [at, items] of this.script.hub.uploads.entries()) {
      const stream = (this.#streams[at] ??= { read: 0, heard: [], silenceMs: 0 });
      for (const item of items.slice(stream.read)) {
        const mark = item === "end" ? 0 : atob(String(item)).charCodeAt(0);
        stream.silenceMs = mark === 0 ? stream.silenceMs + 20 : 0;
        if (mark > 0) stream.heard.push(mark);
        if (item === "end" || stream.silenceMs >= PAUSE_MS) this.#finish(stream.heard, at + 1);
      }
      stream.read = items.length;
    }
    const answered = ["Completed", "Failed"].flatMap((end) =>
      this.script.sent(`HandsFreePlayback${end}`),
    );
    if (this.#asked > answered.length || !this.turns[this.#asked]) return;
    this.script.requestPlayback(`t${this.#asked}`);
    this.#asked += 1;
  }

  #finish(heard: number[], streamId: number): void {
    const [speaker] = heard;
    if (!speaker) return;
    const text = `${speaker}: ${heard.length * 20} ms`;
    const speakerId = `Guest-${speaker}`;
    this.script.tell("finalizing");
    this.script.finalize(`t${this.turns.length}`, text, { speakerId, streamId });
    this.turns.push(text);
    heard.length = 0;
  }
}

let script: ScriptedConversation;
let hub: WritingHub;
let close: () => void;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

async function begin(ownLevel = 0): Promise<void> {
  script = new ScriptedConversation(clock);
  script.ownLevel = ownLevel;
  close = script.conversation.open({ recognizerMode: "conversation_transcriber" });
  void script.conversation.submitText("Hello", "driver");
  await pass(2000);
  void script.conversation.start();
  hub = new WritingHub(script);
  await hear(600, 0);
}

async function end(): Promise<void> {
  close();
  await pass(10_000);
}

async function hear(ms: number, mark: number): Promise<void> {
  for (let passed = 0; passed < ms; passed += STEP_MS) {
    await script.hear(STEP_MS, pass, mark && 1000, mark);
    hub.listen();
  }
}

/** What people read, but for what was typed. */
const read = () => {
  const { turns, hasMissedAnswer } = script.conversation.state.get();
  return [...turns.slice(1).map(({ sourceText }) => sourceText), ...(hasMissedAnswer ? ["?"] : [])];
};

it.each([
  ["a phone that the microphone doesn't hear", 0],
  ["one that it hears as loud as people", 1500],
])(
  "takes an answer whole or asks for it again, whenever it begins, beside %s",
  async (_case, own) => {
    for (let wait = 0; wait < 4000; wait += 160) {
      await begin(own);
      await hear(800, 1);
      await hear(wait, 0);
      // "No, it hurts."
      await hear(320, 2);
      await hear(200, 0);
      await hear(800, 2);
      await hear(8000, 0);
      const isOne = wait < PAUSE_MS;
      const answer = script.conversation.state.get().hasMissedAnswer ? "?" : "2: 1120 ms";
      expect([wait, ...read()]).toEqual([
        wait,
        ...(isOne ? ["1: 1920 ms"] : ["1: 800 ms", answer]),
      ]);
      await end();
    }
  },
);

it("takes a sentence whole or asks for it again, whenever somebody presses a bubble meanwhile", async () => {
  for (let before = 0; before < 2000; before += 40) {
    await begin();
    clock.after(before, () => {
      void script.conversation.replay(script.conversation.state.get().turns[0]?.id ?? "");
    });
    await hear(800, 1);
    await hear(9000, 0);
    expect([["1: 800 ms"], ["?"]]).toContainEqual(read());
    await end();
  }
});
