import { configureStore } from "@reduxjs/toolkit";
import { renderHook } from "@testing-library/react";
import type { ReactNode } from "react";
import { Provider } from "react-redux";
import { afterEach, expect, it, vi } from "vitest";
import { useEvaluationPhrase } from "./useEvaluationPhrase";

afterEach(() => vi.useRealTimers());

it("gives each use of an evaluation phrase its own id", () => {
  vi.useFakeTimers({ now: 1000 });
  const phrase = (id: number, isEvaluationPhrase: boolean) => ({
    id,
    isEvaluationPhrase,
    variants: [{}],
  });
  const state = {
    settings: { userLocale: "en-US", activeTargetLocale: "sv-SE" },
    account: { organization: { id: 1 }, publicPackages: [], selectedPackageKeys: [] },
    entities: {
      languages: { "en-US": [{ languageCode: "en-US" }, { languageCode: "sv-SE" }] },
      translations: { "en-US": [phrase(1, true), phrase(2, false)] },
    },
  };
  const store = configureStore({ reducer: () => state });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <Provider store={store}>{children}</Provider>
  );
  const { result, rerender } = renderHook((labelId: number) => useEvaluationPhrase(labelId), {
    wrapper,
    initialProps: 1,
  });
  const ask = (labelId: number) => {
    vi.advanceTimersByTime(10);
    rerender(labelId);
    return result.current.evaluationInstanceId;
  };
  expect([ask(1), ask(1), ask(-1), ask(1), ask(2)]).toEqual([
    1000,
    1000,
    undefined,
    1040,
    undefined,
  ]);
  expect(result.current).toMatchObject({
    isEvaluationPhrase: false,
    extendedLoggingPermitted: true,
  });
});
