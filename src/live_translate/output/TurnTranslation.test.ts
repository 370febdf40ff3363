/*
 * Checks how `TurnTranslation` chooses between a verified phrase and the machine, how long it
 * waits for each, and that an overtaken turn leaves no trace; a table then covers
 * `findInputLanguage`. The tests hold the resolvers of both questions and answer them in the order
 * they want, while fake timers stand in for the waiting. Results reach `onResult` through a timer,
 * so the timers have to run before its calls are counted.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { Language } from "#/services/records";
import type { ExactPhraseMatch } from "../translation/fetchExactPhraseMatch";
import type { MachineTranslationResult } from "../translation/fetchMachineTranslation";
import { findInputLanguage } from "./inputLanguage";
import { type Turn, TurnTranslation } from "./TurnTranslation";

/**
 * The cast is enough because `TurnTranslation` itself reads nothing but the code of a language.
 */
const language = (languageCode: string) => ({ languageCode }) as Language;
const turn = (text: string): Turn => ({
  text,
  source: language("en-US"),
  target: language("es-ES"),
  gender: "Feminine",
  isFromDriver: true,
});
/**
 * The text names its own variant, as in "7 Feminine", so an expectation shows which wording was
 * picked.
 */
const label = (id: number, ...types: ("Feminine" | "Masculine" | "Neutral")[]) => ({
  id,
  variants: types.map((type) => ({ type, text: `${id} ${type}`, soundChecksum: "" })),
});
/**
 * Called without types it gives a match whose target has no wording at all, which is different
 * from no match.
 */
const match = (...types: Parameters<typeof label>[1][]): ExactPhraseMatch => ({
  exactMatchedSourceLabel: label(7, "Neutral"),
  exactMatchedTargetLabel: label(7, ...types),
});

/** Answers each question when the test says so. */
function setUp() {
  // Resolvers are stored in the order of the calls, so index 1 belongs to the second turn. Both
  // questions are asked before `translate` first waits, so the resolvers are there as soon as it
  // has been called.
  const matches: ((match?: ExactPhraseMatch) => void)[] = [];
  const machines: ((result?: MachineTranslationResult) => void)[] = [];
  const onResult = vi.fn();
  const translation = new TurnTranslation({
    findVerified: () => new Promise((resolve) => matches.push(resolve)),
    translate: () => new Promise((resolve) => machines.push(resolve)),
    onResult,
  });
  return { translation, matches, machines, onResult };
}
const machine = (translatedText: string) => ({ translatedText, translationBlocked: false });

describe("the translation of a turn", () => {
  // Without fake timers the limits of 5 and 15 seconds would pass in real time.
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it("takes a verified phrase, in the wording for the patient, without waiting for the machine", async () => {
    const { translation, matches, onResult } = setUp();
    const done = translation.translate(turn("Are you in pain?"));
    // The fitting wording comes second, so simply taking the first one would fail. The machine is
    // never answered, so `done` would hang if the verified phrase waited for it.
    matches[0]?.(match("Masculine", "Feminine"));
    await done;
    expect(translation.state.get()).toMatchObject({
      isTranslating: false,
      verified: { target: { variants: [{ text: "7 Feminine" }] } },
    });
    vi.runAllTimers();
    expect(onResult).toHaveBeenCalledOnce();
  });

  it("falls back to the machine where a phrase has no wording, and tells when that fails too", async () => {
    const { translation, matches, machines, onResult } = setUp();
    const first = translation.translate(turn("Hello"));
    matches[0]?.(match());
    machines[0]?.(machine("Hola"));
    await first;
    expect(translation.state.get().machine?.translatedText).toBe("Hola");
    const second = translation.translate(turn("Hello"));
    matches[1]?.();
    machines[1]?.();
    await second;
    // Each state replaces the one before, so nothing of "Hola" is left beside the failure.
    expect(translation.state.get()).toEqual({ isTranslating: false, hasFailed: true });
    vi.runAllTimers();
    // Once for two turns: only the one with a result is reported.
    expect(onResult).toHaveBeenCalledOnce();
  });

  it("waits for no search that hangs once the machine is done, and not for ever for either", async () => {
    const { translation, machines } = setUp();
    const done = translation.translate(turn("Hello"));
    await vi.advanceTimersByTimeAsync(15_000);
    expect(translation.state.get()).toEqual({ isTranslating: false, hasFailed: true });
    // The late answer replaces the failure. The 5 seconds for the search are long over by now, so
    // `done` needs no more time to pass.
    machines[0]?.(machine("Hola"));
    await done;
    expect(translation.state.get().machine?.translatedText).toBe("Hola");

    void translation.translate(turn("Goodbye"));
    machines[1]?.(machine("Adiós"));
    // The machine has answered but the search hangs: at 4900 ms it is still waited for, and at
    // 5100 ms the limit of 5000 has passed.
    await vi.advanceTimersByTimeAsync(4900);
    expect(translation.state.get().isTranslating).toBe(true);
    await vi.advanceTimersByTimeAsync(200);
    expect(translation.state.get().machine?.translatedText).toBe("Adiós");
  });

  it("shows and logs the latest turn only, however late the answers to an older one come", async () => {
    const { translation, matches, machines, onResult } = setUp();
    const old = translation.translate(turn("Old"));
    const latest = translation.translate(turn("New"));
    matches[1]?.();
    machines[1]?.(machine("Nuevo"));
    await latest;
    // Even a verified phrase for the older turn must not replace the newer machine result.
    matches[0]?.(match("Feminine"));
    await old;
    expect(translation.state.get().machine?.translatedText).toBe("Nuevo");
    vi.runAllTimers();
    expect(onResult.mock.calls.map(([{ text }]) => text)).toEqual(["New"]);
  });
});

describe("the language that a text is in", () => {
  const [en, sv, es, ar] = ["en-US", "sv-SE", "es-ES", "ar-SY"];
  // Each row holds a name, the language given, the pair before, the pair now and the language
  // expected. In the third row the driver changed from `en` to `sv` and the given `en` isn't the
  // responder's, so the text counts as `sv`.
  it.each([
    ["what the patient said at first", es, undefined, [en, es], es],
    ["an unknown one", "xx-XX", undefined, [en, es], en],
    ["the staff's text after a change of the staff's language", en, [en, es], [sv, es], sv],
    ["the staff's text after a change of the patient's language", en, [en, es], [en, ar], en],
    ["the patient's text after a change of the patient's language", es, [en, es], [en, ar], ar],
    ["the patient's text after a change of the staff's language", es, [en, es], [sv, es], es],
  ])("%s", (_, given, before, now, expected) => {
    // The first code is the driver's and the second the responder's. Without codes it gives
    // undefined, so `findInputLanguage` uses its empty previous pair.
    const pair = (codes?: (string | undefined)[]) =>
      codes && { driver: codes[0], responder: codes[1] };
    expect(findInputLanguage(pair(now) ?? {}, given, pair(before))).toBe(expected);
  });
});
