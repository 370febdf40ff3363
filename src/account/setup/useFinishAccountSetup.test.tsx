/*
 * Checks the hook that finishes an account setup against a simulated backend, and the locale and
 * country in the consent request. A small component runs the hook on the store's current user and
 * exposes its latest result to the tests. They then control the backend's answers and count the
 * requests sent.
 */
import { act, waitFor } from "@testing-library/react";
import { useEffect } from "react";
import { afterEach, expect, it, vi } from "vitest";
import { drawWithBackend, ulf } from "#/testing/drawWithBackend";
import { createAppStore } from "#/core/createAppStore";
import { signOut } from "#/state/signOut";
import { useAppSelector } from "#/state/storeAccess";
import { selectUserInfo, setUserInfo } from "#/organization/accountSection";
import { buildMarketingConsentRequest } from "./marketingConsent";
import { useFinishAccountSetup } from "./useFinishAccountSetup";

// Undoes stubbed globals after each test, so that none reaches the next one.
afterEach(() => {
  vi.unstubAllGlobals();
});

const nora = { ...ulf, id: "u11", isAccountSetupCompleted: false };
/**
 * Differs from nora only in the id, so only the id can keep the two users apart.
 */
const nils = { ...nora, id: "u10" };
const COMPLETE = "POST account/setup-completed";

let setup: ReturnType<typeof useFinishAccountSetup>;
function Setup() {
  const user = useAppSelector(selectUserInfo);
  const latest = useFinishAccountSetup(!!user && !user.isAccountSetupCompleted);
  // Has no dependency list on purpose: it runs after each render, so setup holds the result of the
  // latest one.
  useEffect(() => {
    setup = latest;
  });
  return null;
}

it("runs once automatically, then only on request, and never twice at the same time", async () => {
  // The handler below reads this variable on every request, so reassigning it changes what the
  // backend reports from then on.
  let record = nora;
  const { store } = createAppStore();
  const { sent } = drawWithBackend(store, <Setup />, nora, {
    "GET User/info": () => ({ body: record }),
  });
  // The record still says the setup is unfinished, so the automatic run ends in an error.
  await waitFor(() => expect(setup.hasFinishError).toBe(true));
  expect(sent(COMPLETE)).toHaveLength(1);

  record = { ...nora, isAccountSetupCompleted: true };
  // The second call returns at once because the first has already marked its run as current.
  await act(() => Promise.all([setup.finishAccountSetup(), setup.finishAccountSetup()]));
  // One request from the automatic run and one from the two calls together.
  expect(sent(COMPLETE)).toHaveLength(2);
  expect(store.getState().account.userInfo).toEqual(record);
  expect(setup).toMatchObject({ hasFinishError: false, isFinishingAccountSetup: false });
});

it("doesn't let one user's pending request delay or change the next user's", async () => {
  // Holds the answers back, so the test decides when each request ends.
  const pending: ((answer: object) => void)[] = [];
  const { store } = createAppStore();
  const { sent } = drawWithBackend(store, <Setup />, nora, {
    [COMPLETE]: () => new Promise((resolve) => pending.push(resolve)),
    "GET User/info": () => ({ body: { ...nora, isAccountSetupCompleted: true } }),
  });
  await waitFor(() => expect(pending).toHaveLength(1));
  // Ends Nora's session while her request is open. Nils must get a request of his own without
  // waiting for hers.
  act(() => void store.dispatch(signOut()));
  act(() => void store.dispatch(setUserInfo(nils)));
  await waitFor(() => expect(sent(COMPLETE)).toHaveLength(2));

  await act(async () => pending[0]?.({ status: 204 }));
  // Nora's late answer still triggers a reload, but the record has the id u11 while u10 is signed
  // in, so it must not be stored.
  await waitFor(() => expect(sent("GET User/info")).toHaveLength(1));
  await act(async () => {});
  expect(store.getState().account.userInfo).toEqual(nils);
  // Nils's own request is still unanswered. Nora's result must neither end his run nor mark it as
  // failed.
  expect(setup).toMatchObject({ hasFinishError: false, isFinishingAccountSetup: true });
});

// Each row has the user's locale, the device's locales, and the expected locale and country. The
// second shows that the country may come from a device locale in another language: "de" with
// "fr-CH" gives "CH".
it.each([
  [" de-AT ", [], "de-AT", "AT"],
  ["de", [{ languageTag: "fr-CH", countryCode: "ch" }], "de", "CH"],
  ["", [{ languageTag: "zh-Hant-TW", countryCode: "" }], "zh-Hant-TW", "TW"],
  ["es-419", [], "es-419", "ZZ"],
  [undefined, [], "und", "ZZ"],
])("tells where consent was given: %j, %j", (userLocale, locales, locale, country) =>
  expect(buildMarketingConsentRequest(true, userLocale, locales)).toEqual({
    decision: "granted",
    locale,
    country,
  }),
);
