/*
 * Runs the translation functions and the hook against a scripted fetch, so that the tests decide
 * what the backend answers and when. In the first group answers come at once. In the second each
 * request waits in a queue until the test releases the oldest one, which leaves time to change the
 * language, organization or phrase in between. What the hook keeps is read from a real app store.
 */
import { act, renderHook } from "@testing-library/react";
import type { ReactNode } from "react";
import { Provider } from "react-redux";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { setOrganization } from "#/organization/accountSection";
import type { Language, Organization, TranslationVariant } from "#/services/records";
import { scriptFetch } from "#/testing/scriptedFetch";
import { setActiveTargetLocale, setUserLocale } from "#/state/settingsSection";
import { publishStore } from "#/state/storeHandle";
import { setLanguages } from "#/texts/languagesSection";
import { setIsAllowedToUseLiveTranslate } from "../liveTranslateSection";
import { fetchExactPhraseMatch } from "./fetchExactPhraseMatch";
import { fetchMachineTranslation } from "./fetchMachineTranslation";
import { useMachineTranslation } from "./useMachineTranslation";

describe("one translation", () => {
  const translate = (body: unknown, threshold?: number, status = 200) => {
    // The same answer serves every request, so a second try after a failure gets it as well.
    const { sent } = scriptFetch(() => ({ body, status }));
    const result = fetchMachineTranslation({
      text: "Hi",
      sourceLanguage: "en",
      targetLanguage: "es",
      liveTranslateMode: "phrase",
      organizationId: 7,
      accuracyThreshold: threshold,
    });
    return { sent, result };
  };

  // The scores 0.57 and 0.29 are there for rounding: times 100 they come out slightly below 57 and
  // 29, and would be blocked at their own threshold without it. A score equal to the threshold
  // passes.
  it.each([
    { score: 0.57, threshold: 57, blocked: false },
    { score: 0.57, threshold: 58, blocked: true },
    { score: 0.29, threshold: 29, blocked: false },
    { score: 0.796, threshold: 80, blocked: true },
    { score: 0.796, threshold: 79.5, blocked: false },
    { score: 0, threshold: 0, blocked: false },
    { score: 0.1, threshold: undefined, blocked: false },
    { score: undefined, threshold: 80, blocked: false },
  ])("with score $score and threshold $threshold is withheld: $blocked", async (given) => {
    const body = { translatedText: "Hola", accuracyScore: given.score };
    const { sent, result } = translate(body, given.threshold);
    expect((await result)?.translationBlocked).toBe(given.blocked);
    expect(sent[0]).toMatchObject({
      query: `?includeAccuracyScore=${given.threshold !== undefined}&includeAudio=false`,
      headers: { "Organization-Id": "7" },
      body: { text: "Hi", sourceLanguage: "en", targetLanguage: "es" },
    });
  });

  // The refused answer has a good text, so only its status can make it fail.
  it.each([
    ["refused", { translatedText: "Hola" }, 403],
    ["empty", { translatedText: " " }, 200],
    ["something else", [], 200],
  ])("is none when the answer is %s", async (_, body, status) => {
    expect(await translate(body, undefined, status).result).toBeUndefined();
  });

  it("is a verified phrase only with both labels and a text in the target language", async () => {
    const wording = { type: "Neutral", text: "Hola", soundChecksum: "a" };
    const label = { id: 1, variants: [wording] };
    // None of these three variants has a text, so all are filtered out and nothing is left to
    // show.
    const broken = { id: 1, variants: [null, { ...wording, text: null }, { type: "Neutral" }] };
    const match = { exactMatchedSourceLabel: label, exactMatchedTargetLabel: label };
    // The first body mixes unusable variants with a good one and must come out as the clean match.
    // The second lacks the target label, and the third has one without any text.
    const bodies = [
      { ...match, exactMatchedTargetLabel: { id: 1, variants: [...broken.variants, wording] } },
      { exactMatchedSourceLabel: label },
      { ...match, exactMatchedTargetLabel: broken },
    ];
    // Each request takes the next body, so the three calls below must run in order and send one
    // request each.
    scriptFetch(() => ({ body: bodies.shift() }));
    const ask = () =>
      fetchExactPhraseMatch({
        text: "Hi",
        sourceCultureCode: "en-US",
        targetCultureCode: "es-ES",
      });
    expect([await ask(), await ask(), await ask()]).toEqual([match, undefined, undefined]);
  });
});

const language = (languageCode: string): Language => ({
  id: languageCode.charCodeAt(0),
  languageCode,
  name: languageCode,
  nativeName: languageCode,
  localized: true,
  hasGender: false,
  machineTranslationLanguageCode: languageCode.slice(0, 2),
  capabilities: {
    verifiedPhrases: true,
    transcription: true,
    machineVoice: true,
    machineTranslation: true,
    smartSearch: false,
  },
  dialects: [],
});
/**
 * The checksum follows from the text, so the translation of "pain" is kept under "sound-pain".
 */
const variant = (text: string): TranslationVariant => ({
  type: "Neutral",
  text,
  soundChecksum: `sound-${text}`,
});
/**
 * The same id with another threshold is the same organization after a change of its settings;
 * another id is another organization.
 */
const ward = (id: number, threshold = "80") =>
  ({
    id,
    settings: [{ name: "LiveTranslateAccuracyThreshold", value: threshold }],
  }) as Organization;

describe("a phrase without a verified translation", () => {
  let store: ReturnType<typeof createAppStore>["store"];
  /** Responds to the oldest pending request. */
  let answer: (translatedText: string, accuracyScore?: number | null) => Promise<void>;
  let sent: ReturnType<typeof scriptFetch>["sent"];

  beforeEach(() => {
    ({ store } = createAppStore());
    // The hook checks and saves answers through the store handle, outside React, so this must be
    // the store that the Provider gets.
    publishStore(store);
    store.dispatch(setUserLocale({ newCulture: "en-US" }));
    store.dispatch(
      setLanguages({ culture: "en-US", languages: ["en-US", "es-ES", "uk-UA"].map(language) }),
    );
    store.dispatch(setActiveTargetLocale("es-ES"));
    store.dispatch(setOrganization(ward(7)));
    store.dispatch(setIsAllowedToUseLiveTranslate(true));
    // Holds the resolvers of requests that are still open, oldest first.
    const waiting: ((given: { body: unknown }) => void)[] = [];
    ({ sent } = scriptFetch(() => new Promise((resolve) => waiting.push(resolve))));
    // The default score is 95 percent, above the threshold of 80. Pass null for an answer without
    // a score, since undefined would bring the default back. It first waits for a request, because
    // a second try is sent only after the first answer has been read.
    answer = async (translatedText, accuracyScore = 0.95) => {
      await vi.waitFor(() => expect(waiting).not.toHaveLength(0));
      await act(async () => {
        waiting.shift()?.({ body: { translatedText, accuracyScore } });
        // Gives the promises behind the response time to settle inside act, so that the hook has
        // rendered the outcome when this returns.
        await new Promise((resolve) => setTimeout(resolve, 5));
      });
    };
  });

  // Only the source phrase is a prop, so that rerender can put another phrase in the same place.
  function show(text: string, verified?: TranslationVariant) {
    return renderHook(
      (props: { source: TranslationVariant }) => useMachineTranslation(verified, props.source),
      {
        initialProps: { source: variant(text) },
        wrapper: ({ children }: { children: ReactNode }) => (
          <Provider store={store}>{children}</Provider>
        ),
      },
    );
  }
  const kept = () =>
    store.getState().liveTranslatePersisted.machineTranslationsByLanguageAndChecksum;

  it("is translated once, kept, and shown again without a request", async () => {
    const first = show("pain");
    expect(first.result.current).toMatchObject({
      willMachineTranslate: true,
      isMachineTranslating: true,
    });
    await answer("dolor");
    expect(first.result.current).toMatchObject({
      isMachineTranslating: false,
      machineTranslatedText: "dolor",
    });
    // A second hook on the same store finds the kept text at once, and the count below shows that
    // it sent nothing.
    expect(show("pain").result.current.machineTranslatedText).toBe("dolor");
    expect(sent).toHaveLength(1);
    expect(show("pain", variant("dolor")).result.current.willMachineTranslate).toBe(false);
  });

  it.each([
    ["language", () => store.dispatch(setActiveTargetLocale("uk-UA"))],
    ["organization", () => store.dispatch(setOrganization(ward(8)))],
  ])("shows and keeps no answer that was asked for another %s", async (_, change) => {
    const { result } = show("pain");
    await vi.waitFor(() => expect(sent).toHaveLength(1));
    // The change makes a new question, so a second request joins the queue behind the first.
    act(() => void change());
    // This goes to the request from before the change. It is dropped entirely, and the hook still
    // waits for the second one.
    await answer("late");
    expect(result.current).toMatchObject({
      machineTranslatedText: undefined,
      isMachineTranslating: true,
    });
    expect(kept()).toEqual({});
    await answer("right");
    expect(result.current.machineTranslatedText).toBe("right");
  });

  it("never shows the translation of the phrase that stood there before", async () => {
    const { result, rerender } = show("pain");
    await vi.waitFor(() => expect(sent).toHaveLength(1));
    rerender({ source: variant("fever") });
    // The answer belongs to "pain", which is no longer shown. Language and organization are
    // unchanged, so it is still kept for the next time, as the last check shows.
    await answer("dolor");
    expect(result.current.machineTranslatedText).toBeUndefined();
    await answer("fiebre");
    expect(result.current.machineTranslatedText).toBe("fiebre");
    expect(kept()).toMatchObject({
      "es-ES": {
        "sound-pain": { translatedText: "dolor" },
        "sound-fever": { translatedText: "fiebre" },
      },
    });
  });

  it("shows a kept translation only while it is good enough for the organization", async () => {
    const { result } = show("pain");
    await answer("dolor", 0.85);
    // The kept score of 85 passed at 80 but not at 90, so the text disappears and the hook asks
    // again.
    act(() => void store.dispatch(setOrganization(ward(7, "90"))));
    expect(result.current.machineTranslatedText).toBeUndefined();
    await answer("dolor", 0.85);
    expect(result.current.translationBlockedDueToLowAccuracy).toBe(true);
    // No answer is needed here: the kept score equals the new threshold, so the kept text is good
    // enough again.
    act(() => void store.dispatch(setOrganization(ward(7, "85"))));
    expect(result.current.machineTranslatedText).toBe("dolor");
  });

  it("shows one without a score again, until a newer answer says that it is too uncertain", async () => {
    const { result } = show("pain");
    // Nothing is kept yet when the second hook mounts, so it sends a request of its own. The first
    // answer then reaches both hooks through the store.
    const other = show("pain");
    await answer("dolor", null);
    expect([result, other.result].map(({ current }) => current.machineTranslatedText)).toEqual([
      "dolor",
      "dolor",
    ]);
    expect(sent).toHaveLength(2);
    other.unmount();
    // Answers the request of the hook that has been unmounted. Its low score replaces the kept
    // text without a score, which makes the remaining hook ask again; the next line answers that.
    await answer("perhaps", 0.5);
    await answer("perhaps", 0.5);
    expect(result.current.translationBlockedDueToLowAccuracy).toBe(true);
  });

  it("withholds an uncertain translation, reports a failure, and retries on request", async () => {
    const { result } = show("pain");
    await answer("perhaps", 0.79);
    expect(result.current).toMatchObject({
      translationBlockedDueToLowAccuracy: true,
      machineTranslatedText: undefined,
    });
    act(() => result.current.updateMachineTranslation());
    // An empty text is a failure that is tried once more within the same call, so the error
    // appears only after the second empty answer.
    await answer("");
    expect(result.current.machineTranslationError).toBeUndefined();
    await answer("");
    expect(result.current.machineTranslationError).toEqual(expect.any(String));
    // The new attempt no longer matches the failed one, so the error goes away before any answer
    // has come.
    act(() => result.current.updateMachineTranslation());
    expect(result.current).toMatchObject({
      machineTranslationError: undefined,
      isMachineTranslating: true,
    });
    // Neither the withheld translation nor the failures have left anything in the store.
    expect(kept()).toEqual({});
    await answer("dolor");
    expect(result.current.machineTranslatedText).toBe("dolor");
  });
});
