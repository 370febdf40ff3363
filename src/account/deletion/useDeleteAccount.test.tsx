/*
 * Checks that a 401 after a lost answer isn't mistaken for proof that the account is gone, when
 * the token merely couldn't be renewed.
 */
import { act } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { drawWithBackend, ulf } from "#/testing/drawWithBackend";
import { createAppStore } from "#/core/createAppStore";
import { secureStorage } from "#/platform/storage";
import {
  AuthTokenHandler,
  REFRESH_TOKEN,
  TOKEN,
  TOKEN_EXPIRY_DATE,
} from "#/services/authTokenHandler";
import { useDeleteAccount } from "./useDeleteAccount";

afterEach(() => {
  // This static value would otherwise carry over into the next test.
  AuthTokenHandler.lastRefreshFailedAt = null;
  vi.unstubAllGlobals();
});

it("doesn't take a refusal because of a missing token for a deleted account", async () => {
  let deletion!: ReturnType<typeof useDeleteAccount>;
  // Gives the test the hook's latest result at each render.
  function Probe() {
    deletion = useDeleteAccount("123456");
    return null;
  }
  const { store } = createAppStore();
  // The current request is already counted, so the first one fails without an answer and later
  // ones get a 401.
  const drawn = drawWithBackend(store, <Probe />, ulf, {
    "DELETE account": () =>
      drawn.sent("DELETE account").length === 1
        ? Promise.reject(new TypeError("Failed to fetch"))
        : { status: 401 },
  });
  await act(() => deletion.deleteAccount());

  // The token has run out, and the network failed when it was to be renewed.
  await secureStorage.setItem(TOKEN, "old");
  await secureStorage.setItem(REFRESH_TOKEN, "good");
  await secureStorage.setItem(TOKEN_EXPIRY_DATE, "2020-01-01T00:00:00Z");
  AuthTokenHandler.lastRefreshFailedAt = Date.now();
  await act(() => deletion.deleteAccount());
  // Two requests show that the first failure allowed another attempt.
  expect(drawn.sent("DELETE account")).toHaveLength(2);
  expect(deletion.errorKey).toBe("clinicUnknownError");
  expect(store.getState().auth.isSignedIn).toBe(true);
});
