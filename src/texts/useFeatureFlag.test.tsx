import { configureStore } from "@reduxjs/toolkit";
import { act, renderHook } from "@testing-library/react";
import type { ReactNode } from "react";
import { Provider } from "react-redux";
import { describe, expect, it, vi } from "vitest";

vi.hoisted(() => {
  process.env.EXPO_PUBLIC_ENV = "Development";
});

import { refreshRemoteConfig } from "#/services/remoteConfig";
import { scriptFetch } from "#/testing/scriptedFetch";
import { type FeatureFlagOptions, useFeatureFlag } from "./useFeatureFlag";

const handsFree = "feature_hands_free";
const text = (value: string) => ({ featureFlag_handsFree: { text: value } });

function flag(
  options: FeatureFlagOptions,
  userFeatureFlags: Record<string, boolean> = {},
  appTexts: Record<string, object> = {},
) {
  const state = {
    account: { userFeatureFlags },
    settings: { userLocale: "sv-SE" },
    entities: { appTexts },
  };
  const store = configureStore({ reducer: () => state });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <Provider store={store}>{children}</Provider>
  );
  return renderHook((props: FeatureFlagOptions) => useFeatureFlag(props), {
    wrapper,
    initialProps: options,
  });
}

describe("a switched feature", () => {
  it.each<[string, boolean, ...Parameters<typeof flag>]>([
    ["nothing asked", true, {}],
    ["built-in default on", true, { flagKey: "feature_detect_language" }],
    ["built-in default off", false, { flagKey: handsFree }],
    ["the user's own flag", true, { flagKey: handsFree }, { [handsFree]: true }],
    [
      "a text in the user's language",
      true,
      { appTextKey: "featureFlag_handsFree" },
      {},
      { "sv-SE": text("x") },
    ],
    [
      "a text in English only",
      false,
      { appTextKey: "featureFlag_handsFree" },
      {},
      { "en-US": text("x") },
    ],
    [
      "its text missing",
      false,
      { flagKey: handsFree, appTextKey: "featureFlag_handsFree" },
      { [handsFree]: true },
    ],
  ])("with %s is %s", (_case, expected, ...given) => {
    expect(flag(...given).result.current).toBe(expected);
  });

  it("uses the remote flags, which are fetched again when the organization changes", async () => {
    const flags: Record<string, boolean> = {};
    const { sent } = scriptFetch(() => ({ body: flags }));
    const { result, rerender } = flag({ flagKey: handsFree, refetchOnChange: [] });
    rerender({ flagKey: handsFree, refetchOnChange: [1] });
    await act(async () => {});
    expect(sent).toHaveLength(0);

    flags[handsFree] = true;
    rerender({ flagKey: handsFree, refetchOnChange: [2] });
    await act(() => vi.waitFor(() => expect(sent).toHaveLength(1)));
    expect(result.current).toBe(true);
    expect(sent.map(({ path }) => path)).toEqual(["/_control/remote-flags"]);

    flags[handsFree] = false;
    await act(() => Promise.all([refreshRemoteConfig(), refreshRemoteConfig()]));
    expect(result.current).toBe(false);
    expect(sent).toHaveLength(2);
  });
});
