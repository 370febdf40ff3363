import { configureStore } from "@reduxjs/toolkit";
import { renderHook } from "@testing-library/react";
import type { ReactNode } from "react";
import { Provider } from "react-redux";
import { expect, it, vi } from "vitest";
import type { AppStore } from "#/state/RootState";
import { addTranslationEvent } from "#/services/backendClient";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { publishStore } from "#/state/storeHandle";
import type { PhrasePair } from "../phrasePairs";
import { NO_PHRASE } from "./OpenPhrase";
import { usePhraseListEvents } from "./usePhraseListEvents";

vi.mock("#/services/backendClient", () => ({ addTranslationEvent: vi.fn(async () => {}) }));

const evaluation = (id: number) => ({ id, isEvaluationPhrase: true, variants: [{}] });
const pair = (id: number) => ({ sourceTranslation: { id } }) as PhrasePair;
const culture = (languageCode: string, id: number) => ({ languageCode, id });

it("reports each opened phrase once, with its own evaluation, and with the list only if it belongs to it", () => {
  vi.useFakeTimers({ now: 1000 });
  const state = {
    settings: { userLocale: "en-US", activeTargetLocale: "sv-SE", targetGender: "Feminine" },
    account: { organization: { id: 1 }, publicPackages: [], selectedPackageKeys: [] },
    entities: {
      languages: { "en-US": [culture("en-US", 1), culture("sv-SE", 6)] },
      translations: { "en-US": [evaluation(10), evaluation(11)] },
    },
  };
  const store = configureStore({ reducer: () => state });
  publishStore(store as unknown as AppStore);
  const opened = vi.spyOn(amplitudeLogger, "logTranslation");
  const replied = vi.spyOn(amplitudeLogger, "logEvaluationReplyPressed");
  const onPhraseExpandedCallback = vi.fn();
  const route = { key: "a", name: "ContentGroupArea" };
  const navigation = {
    getState: () => ({ index: 0, routes: [route] }),
    getParent: () => undefined,
  };
  const contentGroup = { id: 12, type: "Area" };
  const { result, rerender } = renderHook(
    (openId: number) =>
      usePhraseListEvents({
        props: { phrases: [], onPhraseExpandedCallback },
        list: {
          rows: [pair(10), pair(11)],
          outsideIds: new Set([11]),
          logInfo: { contentGroup },
          navigation: navigation as never,
        },
        openId,
        onToggle: () => {},
      }),
    {
      wrapper: ({ children }: { children: ReactNode }) => (
        <Provider store={store}>{children}</Provider>
      ),
      initialProps: NO_PHRASE,
    },
  );
  for (const openId of [10, 10, 11, NO_PHRASE, 11]) {
    vi.advanceTimersByTime(10);
    rerender(openId);
  }
  result.current.onReplyStopPlaying(20);

  const told = opened.mock.calls.map(([phrase]) => [
    phrase.labelId,
    phrase.contentGroup,
    phrase.searchInfo?.searchListIndex,
    phrase.evaluationInstanceId,
  ]);
  expect(told).toEqual([
    [10, contentGroup, 0, 1010],
    [11, undefined, 1, 1030],
    [11, undefined, 1, 1050],
  ]);
  expect(replied).toHaveBeenCalledExactlyOnceWith({
    isExtendedLoggingPermitted: true,
    evaluationInstanceId: 1050,
    questionLabelId: 11,
    replyLabelId: 20,
  });
  expect(onPhraseExpandedCallback.mock.calls).toEqual([[10]]);
  expect(addTranslationEvent).toHaveBeenCalledTimes(3);
  expect(addTranslationEvent).toHaveBeenLastCalledWith({
    labelId: 11,
    sourceLanguageId: 1,
    targetLanguageId: 6,
  });
});
