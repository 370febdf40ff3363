import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { Language } from "#/services/records";
import type { ExactPhraseMatch } from "../translation/fetchExactPhraseMatch";
import type { MachineTranslationResult } from "../translation/fetchMachineTranslation";
import type { SpokenTurn } from "./SpokenTurn";
import { TurnTranslator } from "./TurnTranslator";

const language = (languageCode: string) => ({ languageCode }) as Language;
const label = (id: number, ...types: ("Feminine" | "Masculine" | "Neutral")[]) => ({
  id,
  variants: types.map((type) => ({ type, text: `${id} ${type}`, soundChecksum: "" })),
});
const match = (...types: Parameters<typeof label>[1][]): ExactPhraseMatch => ({
  exactMatchedSourceLabel: label(7, "Neutral"),
  exactMatchedTargetLabel: label(7, ...types),
});
const machine = (translatedText: string) => ({ translatedText, translationBlocked: false });

/** Each resolves one pending request. */
let matches: ((match?: ExactPhraseMatch) => void)[];
let machines: ((result?: MachineTranslationResult) => void)[];
let turns: Record<number, SpokenTurn>;
let translator: TurnTranslator;

beforeEach(() => {
  vi.useFakeTimers();
  matches = [];
  machines = [];
  turns = {};
  for (const [id, text] of ["Are you in pain?", "Hello", "Goodbye"].entries())
    turns[id] = { id, text, speaker: "driver", isHeard: false, isLogged: false };
  translator = new TurnTranslator({
    findVerified: () => new Promise((resolve) => matches.push(resolve)),
    translate: () => new Promise((resolve) => machines.push(resolve)),
    keep: (id, change) => {
      turns[id] = { ...turns[id]!, ...change };
    },
  });
});
afterEach(() => void vi.useRealTimers());

const ask = (id: number, into = "es-ES") => ({
  turn: turns[id]!,
  source: language("en-US"),
  target: language(into),
  gender: "Feminine" as const,
});
const shown = (id: number) => turns[id]?.translation;

it("takes a verified phrase, in the patient's gender, without waiting for the machine translation", async () => {
  const done = translator.translate(ask(0));
  matches[0]?.(match("Masculine", "Feminine"));
  await done;
  expect(shown(0)).toMatchObject({ verified: { target: { variants: [{ text: "7 Feminine" }] } } });
});

it("falls back to the machine translation if the phrase has no variant, and reports a failure of both", async () => {
  const first = translator.translate(ask(1));
  matches[0]?.(match());
  machines[0]?.(machine("Hola"));
  await first;
  expect(shown(1)?.machine?.translatedText).toBe("Hola");
  const second = translator.translate(ask(2));
  matches[1]?.();
  machines[1]?.();
  await second;
  expect(shown(2)).toEqual({ hasFailed: true });
});

it("stops waiting for the phrase search after 5 seconds, and reports a failure after 10", async () => {
  const done = translator.translate(ask(1));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(shown(1)).toEqual({ hasFailed: true });
  machines[0]?.(machine("Hola"));
  await done;
  expect(shown(1)?.machine?.translatedText).toBe("Hola");

  void translator.translate(ask(2));
  machines[1]?.(machine("Adiós"));
  await vi.advanceTimersByTimeAsync(4900);
  expect(shown(2)).toEqual({});
  await vi.advanceTimersByTimeAsync(200);
  expect(shown(2)?.machine?.translatedText).toBe("Adiós");
});

it("translates only the latest turn, however late the response to an older one comes", async () => {
  const old = translator.translate(ask(1));
  const latest = translator.translate(ask(2));
  matches[1]?.();
  machines[1]?.(machine("Adiós"));
  await latest;
  matches[0]?.(match("Feminine"));
  await old;
  expect([shown(1), shown(2)?.machine?.translatedText]).toEqual([{}, "Adiós"]);
});

it("requests a translation once, and again for another language or after a cancelled request", async () => {
  void translator.follow(ask(1));
  void translator.follow(ask(1));
  expect(machines).toHaveLength(1);
  machines[0]?.(machine("Hola"));
  await vi.advanceTimersByTimeAsync(6000);
  void translator.follow(ask(1));
  expect(machines).toHaveLength(1);
  void translator.follow(ask(1, "uk-UA"));
  expect(machines).toHaveLength(2);
  translator.cancel(1);
  void translator.follow(ask(1, "uk-UA"));
  expect(machines).toHaveLength(3);
});
