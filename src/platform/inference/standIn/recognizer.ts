/*
 * Turns packets of sound into scripted recognition results. `append` cuts them into frames, and
 * `hearFrame` takes these in order: a loud one begins an utterance, later ones add words by
 * elapsed time, loud or not, and the last one closes it with a final result. `pause` closes it
 * early with all its words.
 */
import type { StandInTranscriber } from "#/offline/catalogue/standInModels";
import type { StandInModel } from "./StandInModel";
import { createFrames, isLoud } from "./voiceDetector";

const FRAME_MS = 20;
const WORD_MS = 200;
/** From the last word to the end of the utterance. */
const CLOSING_MS = 300;

interface Utterance {
  resultId: string;
  revision: number;
  language: string;
  words: string[];
  offsetMs: number;
  durationMs: number;
}

/**
 * Shared by all recognizers, so that their result ids don't collide.
 */
let count = 0;

/** Recognizes its given sentences in any sound: a loud frame starts one, then a word follows every 200 ms. */
export function recognizer(
  { utterances, otherwise }: StandInTranscriber,
  chosenLanguages: string[],
): StandInModel {
  // How often each language has had a turn. `reset` leaves it alone, so the texts continue where
  // they stopped.
  const heard = new Map<string, number>();
  let languages = chosenLanguages;
  let turn = 0;
  let cut = createFrames();
  let clockMs = 0;
  let current: Utterance | undefined;

  function begin(): Utterance {
    // Languages take turns: with two of them, the third utterance is in the first language again.
    // An empty list makes the index NaN, which leads to "en-US".
    const language = languages[turn % languages.length] ?? "en-US";
    turn += 1;
    const texts = utterances[language.split("-")[0]!] ?? [otherwise.replace("{culture}", language)];
    const before = heard.get(language) ?? 0;
    heard.set(language, before + 1);
    count += 1;
    return {
      resultId: `utterance-${count}`,
      revision: 0,
      language,
      words: texts[before % texts.length]!.split(" "),
      offsetMs: clockMs,
      durationMs: 0,
    };
  }

  function tell(utterance: Utterance, wordCount: number, final: boolean) {
    utterance.revision += 1;
    const { words, ...result } = utterance;
    return { ...result, final, text: words.slice(0, wordCount).join(" ") };
  }

  function finish() {
    const utterance = current;
    current = undefined;
    return utterance ? [tell(utterance, utterance.words.length, true)] : [];
  }

  function hearFrame(frame: Uint8Array) {
    if (!current && isLoud(frame)) current = begin();
    // Advanced after `begin`, so that `offsetMs` marks the start of the loud frame and not its
    // end.
    clockMs += FRAME_MS;
    if (!current) return [];
    current.durationMs += FRAME_MS;
    const { durationMs, words } = current;
    // Three words are told at 200, 400 and 600 ms, and the final result follows at 900 ms.
    if (durationMs >= words.length * WORD_MS + CLOSING_MS) return finish();
    const isWord = durationMs % WORD_MS === 0 && durationMs <= words.length * WORD_MS;
    return isWord ? [tell(current, durationMs / WORD_MS, false)] : [];
  }

  return {
    reset: () => {
      cut = createFrames();
      clockMs = 0;
      turn = 0;
      current = undefined;
    },
    configure: (options: { languages: string[] }) => {
      languages = options.languages;
    },
    append: ({ pcm }: { pcm: string }) => cut(pcm).flatMap(hearFrame),
    pause: finish,
    resume: () => [],
  };
}
