import { act, render } from "@testing-library/react";
import { Provider } from "react-redux";
import { expect, it, vi } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { network } from "#/platform/network";
import type { NetworkState } from "#/platform/network/types";
import { FailedTranslation } from "./FailedTranslation";

it("retries automatically once the network is back, also if its state is unknown in between", () => {
  const listeners = new Set<(state: NetworkState) => void>();
  let state = { ...network.current(), isInternetReachable: false as boolean | null };
  vi.spyOn(network, "current").mockImplementation(() => state);
  vi.spyOn(network, "refresh").mockImplementation(async () => state);
  vi.spyOn(network, "subscribe").mockImplementation((listener) => {
    listeners.add(listener);
    listener(state);
    return () => void listeners.delete(listener);
  });
  const onTryAgain = vi.fn();
  const onAsked = vi.fn();
  render(
    <Provider store={createAppStore().store}>
      <FailedTranslation canTryAgain onTryAgain={onTryAgain} />
      <FailedTranslation canTryAgain isBrokenOff onTryAgain={onAsked} />
    </Provider>,
  );
  const become = (isInternetReachable: boolean | null) =>
    act(() => {
      state = { ...state, isInternetReachable };
      for (const listener of listeners) listener(state);
    });
  become(null);
  expect(onTryAgain).not.toHaveBeenCalled();
  become(true);
  expect(onTryAgain).toHaveBeenCalledOnce();
  expect(onAsked).not.toHaveBeenCalled();
});
