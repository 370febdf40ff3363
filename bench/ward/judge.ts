import { FRAME_MS, type Word } from "#/testing/ScriptedRoom";
import type { Ward } from "./Ward";

/** The length of the cue before a playback. Speakers who begin in this time notice the cue. */
const VOICE_CUE_MS = 500;
/** The latest time for a notice that a sentence has to be repeated. */
const NOTICE_MS = 12_000;
/** A pause within a sentence, as in "No, it hurts." */
const BREATH_MS = 300;

/** The start of the words around this one that follow each other without a longer pause. */
function begunAt(word: Word, words: Word[]): number {
  const before = words.find(({ to }) => to <= word.from && to >= word.from - BREATH_MS);
  return before ? begunAt(before, words) : word.from;
}

export type Figures = ReturnType<typeof judge>;

/** Counts what became of the sentences of one conversation. */
export function judge(ward: Ward) {
  const { room, way, sentences, notices, requests, heardAt, habits, wantsVoices } = ward;
  const { stoppedAt, lastTextAt } = ward;
  const noticeMs = way.isTurn ? Infinity : NOTICE_MS;
  const voices = room.spoken.filter(({ what }) => what.startsWith("<"));
  const written = way.getTexts().flatMap((text) => text.split(" "));
  const spoken = voices.flatMap(({ isWhole, what }) => (isWhole ? what.split(/[<> ]+/) : []));
  const timesOf = ({ text }: Word) => written.filter((other) => other === text).length;
  const isWhole = (word: Word) =>
    timesOf(word) === 1 && (!wantsVoices || spoken.includes(word.text));

  const faults = sentences.flatMap(({ words, from, to, isPatient }) => {
    /** Said while the phone spoke or was about to, when the app doesn't listen. */
    const isOver = (word: Word) =>
      ward.overlooked.has(word) ||
      voices.some((voice) => {
        const at = begunAt(word, words);
        return at < voice.to && at > voice.from - VOICE_CUE_MS;
      });
    const audible = words.filter((word) => word.clearFrames * FRAME_MS > (word.to - word.from) / 2);
    const odd = audible.filter((word) => !isWhole(word));
    if (odd.length === 0) return [];
    const isTold = notices.some((notice) => notice.from <= to + noticeMs && notice.to >= from);
    const isUnheard =
      odd.some(isOver) && audible.every((word) => isOver(word) === (timesOf(word) === 0));
    const isLost = audible.every((word) => timesOf(word) === 0);
    const kind = isTold ? "told" : isUnheard ? "unheard" : isLost ? "lost" : "halved";
    return [{ from, to, isPatient, kind }];
  });
  const count = (wanted: string) => faults.filter(({ kind }) => kind === wanted).length;
  const { pauseMs = 0 } = way;
  /** With a slow hub the time until the text says nothing about the app. */
  const isPrompt = habits.finalMs <= 100 && !habits.outage;
  const waits = requests.flatMap(({ at, text }) => {
    const lastWord = sentences.findLast(({ from }) => from < at)?.to ?? 0;
    const readyAt = way.isTurn ? stoppedAt : way.endsTurns ? lastWord + pauseMs : 0;
    const dueAt = Math.max(at, readyAt);
    const isBusy = sentences.some(({ from, to }) => from < dueAt + 500 && to > dueAt - 1800);
    const index = voices.findIndex(({ from, what }) => from >= at && what.includes(text));
    const before = voices[index - 1]?.to ?? 0;
    return index < 0 ? [] : [{ isBusy, ms: voices[index]!.from - Math.max(dueAt, before) }];
  });
  return {
    said: sentences.length,
    lost: count("lost") + Number(ward.isStuck),
    halved: count("halved"),
    unheard: count("unheard"),
    /** Only of patient speakers. A failing hub isn't the app's fault. */
    repeats: faults.filter(({ kind, isPatient }) => kind === "told" && isPatient).length,
    /** During an outage the app can't know whether a notice is needed. */
    falseNotices: (habits.outage ? [] : notices).filter(
      (notice) => !faults.some(({ from, to }) => notice.to >= from && notice.from <= to + noticeMs),
    ).length,
    voiceMs: waits.flatMap(({ isBusy, ms }) => (isBusy ? [] : [ms])),
    /** The same while somebody speaks or has just spoken. */
    busyVoiceMs: waits.flatMap(({ isBusy, ms }) => (isBusy ? [ms] : [])),
    againMs: voices.flatMap(({ to }) => {
      const at = heardAt.find((time) => time > to);
      const isQuiet = ![...sentences, ...voices].some(({ from }) => from >= to && from < at!);
      return at && isQuiet ? [at - to] : [];
    }),
    textMs: way.isTurn && isPrompt && lastTextAt > stoppedAt ? [lastTextAt - stoppedAt] : [],
  };
}
