/*
 * Feeds a listener 20 ms frames and compares the texts it reports with a short script. Frame
 * counts stand in for time: the tests run synchronously and end each listener with forget or
 * close, so its 700 ms timer never fires.
 */
import { expect, it } from "vitest";
import { tone } from "../speech/tone";
import { createUtterances } from "../speech/utterances";
import { samplesOf } from "../speech/wav";
import { type Heard, Listener } from "./listener";
import { frames, loud, silent } from "./testHubs";
import type { HubWay } from "./ways";

// The words are told at frames 10 and 20, so the last one falls at 400 ms. With no chosen silence
// the turn ends 300 ms later, at frame 35. With 650 ms, 1 loud and 51 silent frames leave 32 * 20
// = 640 ms of silence after the last word, and one more makes 660. In constant noise it ends at
// 400 + 3000 ms, which is frame 170.
it.each([
  ["soon after the last word", undefined, [[loud, 34]], false],
  ["soon after the last word, however loud it is", undefined, [[loud, 35]], true],
  // Two words take 400 ms. Silence before the last one doesn't count.
  [
    "too short a silence",
    650,
    [
      [loud, 1],
      [silent, 51],
    ],
    false,
  ],
  [
    "the chosen silence",
    650,
    [
      [loud, 1],
      [silent, 52],
    ],
    true,
  ],
  [
    "a silence broken off",
    650,
    [
      [loud, 20],
      [silent, 30],
      [loud, 1],
      [silent, 32],
    ],
    false,
  ],
  ["a room that is never quiet", 650, [[loud, 169]], false],
  ["three seconds in a room that is never quiet", 650, [[loud, 170]], true],
] as const)("decides whether a turn ends: %s", (_, endingSilenceMs, sound, ends) => {
  const utterances = createUtterances();
  utterances.script([{ text: "One two" }]);
  const heard: string[] = [];
  const listener = new Listener(
    utterances,
    ["en-US"],
    ({ text, final }) => heard.push(final ? `${text}.` : text),
    { endingSilenceMs },
  );
  for (const [frame, count] of sound) listener.hear(frames(frame, count));
  listener.forget();
  expect(heard).toEqual(["One", "One two", ...(ends ? ["One two."] : [])]);
});

it("hears no words in a tone", () => {
  const utterances = createUtterances();
  utterances.script([{ text: "One" }]);
  const heard: string[] = [];
  const listener = new Listener(utterances, ["en-US"], ({ text }) => heard.push(text));
  listener.hear(samplesOf(tone("a cue", 400)));
  // A tone is given back at 200 ms, before the first word is told, so "One" is still there for the
  // loud frames.
  expect(heard).toEqual([]);
  listener.hear(frames(loud, 20));
  listener.forget();
  expect(heard).toEqual(["One"]);
});

it("can end a sentence in mid-speech, and hold back the last text until the next sentence", () => {
  const hear = (ways: HubWay[], count: number) => {
    const utterances = createUtterances();
    utterances.script([{ text: "One two" }, { text: "Three" }]);
    const heard: string[] = [];
    const report = ({ text, final }: Heard) => heard.push(final ? `${text}.` : text);
    const listener = new Listener(utterances, ["en-US"], report, { ways: new Set(ways) });
    listener.hear(frames(loud, count));
    listener.forget();
    return heard;
  };
  expect(hear(["endsInMidSpeech"], 30)).toEqual(["One", "One two", "One two.", "Three", "Three."]);
  // "One two" ends at frame 35 but is held back until frame 36 starts "Three". Nothing follows
  // "Three", so forget drops its final text.
  expect(hear(["hasNoPartialTexts", "losesLastText"], 100)).toEqual(["One two."]);
});

it("hears an unfinished sentence again on the next connection, but no finished one", () => {
  const utterances = createUtterances();
  utterances.script([{ text: "One two" }, { text: "Three" }]);
  const heard: string[] = [];
  const report = ({ text, final }: Heard) => final && heard.push(text);
  for (const pause of [0, 40, 40]) {
    const listener = new Listener(utterances, ["en-US"], report, { endingSilenceMs: 300 });
    // Without a pause, both words are told but the sentence isn't final, so close gives it back.
    // The second listener then finishes it, and the third gets "Three".
    listener.hear(Buffer.concat([frames(loud, 20), frames(silent, pause)]));
    listener.close();
  }
  expect(heard).toEqual(["One two", "Three"]);
});
