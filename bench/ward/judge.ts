import { FRAME_MS, type Word } from "#/testing/ScriptedRoom";
import type { Ward } from "./ways";

/** With the cue before its voice. Whoever begins in the same moment notices that. */
const VOICE_CUE_MS = 500;

/** When its speaker began, or went on after a pause. */
function begunAt(word: Word, words: Word[]): number {
  const before = words.find(({ to }) => to === word.from);
  return before ? begunAt(before, words) : word.from;
}

export type Figures = ReturnType<typeof judge>;

/** What became of the sentences of one conversation. */
export function judge({ record }: Ward) {
  const { sentences, voices, notices, requests, heardAt, noticeMs, wantsVoices } = record;
  const written = record.texts.flatMap((text) => text.split(" "));
  const spoken = voices.flatMap(({ isWhole, text }) => (isWhole ? text.split(/[<> ]+/) : []));
  const timesOf = ({ text }: Word) => written.filter((other) => other === text).length;
  const isWhole = (word: Word) =>
    timesOf(word) === 1 && (!wantsVoices || spoken.includes(word.text));
  /** Said while the phone spoke or was about to: nobody listens then. */
  const isOver = (word: Word, words: Word[]) =>
    voices.some(
      (voice) =>
        begunAt(word, words) < voice.to && begunAt(word, words) > voice.from - VOICE_CUE_MS,
    );

  const faults = sentences.flatMap(({ words, from, to, isPatient }) => {
    const audible = words.filter(
      ({ clearFrames, from: at, to: end }) => clearFrames * FRAME_MS > (end - at) / 2,
    );
    const odd = audible.filter((word) => !isWhole(word));
    if (odd.length === 0) return [];
    const isTold = notices.some((notice) => notice.from <= to + noticeMs && notice.to >= from);
    const isUnheard = odd.every((word) => timesOf(word) === 0 && isOver(word, words));
    const isLost = audible.every((word) => timesOf(word) === 0);
    const kind = isTold ? "told" : isUnheard ? "unheard" : isLost ? "lost" : "halved";
    return [{ from, to, isPatient, kind }];
  });
  const count = (wanted: string) => faults.filter(({ kind }) => kind === wanted).length;
  const waits = requests.flatMap(({ at, text }) => {
    const voice = voices.find((other) => other.from >= at && other.text.includes(text));
    const isBusy = sentences.some(({ from, to }) => from < at + 500 && to > at - 1800);
    return voice ? [{ isBusy, ms: voice.from - at }] : [];
  });
  return {
    said: sentences.length,
    lost: count("lost") + Number(record.isStuck),
    halved: count("halved"),
    unheard: count("unheard"),
    /** Of those who had waited until they are heard. */
    repeats: faults.filter(({ kind, isPatient }) => kind === "told" && isPatient).length,
    falseNotices: notices.filter(
      (notice) => !faults.some(({ from, to }) => notice.to >= from && notice.from <= to + noticeMs),
    ).length,
    voiceMs: waits.flatMap(({ isBusy, ms }) => (isBusy ? [] : [ms])),
    /** While somebody speaks or has just done so. */
    busyVoiceMs: waits.flatMap(({ isBusy, ms }) => (isBusy ? [ms] : [])),
    againMs: voices.flatMap(({ to }) => {
      const at = heardAt.find((time) => time > to);
      const isQuiet = ![...sentences, ...voices].some(({ from }) => from > to && from < at!);
      return at && isQuiet ? [at - to] : [];
    }),
    textMs: record.waits,
  };
}

/** What happened when, in seconds since the first word. */
export function describe({ record }: Ward): string {
  const { sentences, voices, notices, requests, texts, heardAt } = record;
  const events = [
    ...sentences.flatMap(({ from, to, words }) => [
      { at: from, what: `says ${words[0]!.text} … ${words.at(-1)!.text}` },
      { at: to, what: "  stops" },
    ]),
    ...voices.flatMap(({ from, to, text, isWhole }) => [
      { at: from, what: `phone says ${text}` },
      { at: to, what: isWhole ? "  phone stops" : "  phone is cut off" },
    ]),
    ...notices.map(({ from }) => ({ at: from, what: "NOTICE" })),
    ...requests.map(({ at, text }) => ({ at, what: `hub asks for ${text}` })),
    ...heardAt.flatMap((at, n) => [
      ...(at - (heardAt[n - 1] ?? -Infinity) > 40 ? [{ at, what: "people are heard" }] : []),
      ...((heardAt[n + 1] ?? Infinity) - at > 40 ? [{ at, what: "nobody is heard" }] : []),
    ]),
  ].sort((a, b) => a.at - b.at);
  const zero = sentences[0]?.from ?? 0;
  const lines = events.map(
    ({ at, what }) => `${((at - zero) / 1000).toFixed(2).padStart(7)} ${what}`,
  );
  return [...lines, `texts: ${texts.join(" | ")}`].join("\n");
}
