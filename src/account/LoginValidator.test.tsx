import { act, render, screen } from "@testing-library/react";
import { Provider } from "react-redux";
import { afterEach, beforeEach, expect, it, vi } from "vitest";

vi.hoisted(() => {
  process.env.EXPO_PUBLIC_TARGET = "android";
});

import { markStartupLoaderHidden, resetStartupCompletion } from "#/state/startupCompletion";
import { setHasEnteredApp } from "#/state/settingsSection";
import { publishStore } from "#/state/storeHandle";
import { asyncStorageSaga } from "#/core/asyncStorageSaga";
import { createAppStore } from "#/core/createAppStore";
import type { AppStore } from "#/state/RootState";
import { startupSaga } from "#/core/startupSaga";
import { beginStartup, LONGEST_START_MS } from "#/state/startupLimit";
import { setUserInfo } from "#/organization/accountSection";
import { accountSaga } from "#/organization/accountSaga";
import { forgetOrganizationsFetch } from "#/organization/fetchOrganizations";
import { network as device } from "#/platform/network";
import {
  endStoredSession,
  getStoredTokenData,
  setTokenDataInStorage,
} from "#/services/authTokenHandler";
import type { UserInfo } from "#/services/records";
import { scriptFetch, type SentRequest } from "#/testing/scriptedFetch";
import { LoginValidator } from "./LoginValidator";

const anna = { id: "u1", username: "anna", isClinicAccount: false } as UserInfo;
const inAnHour = () => new Date(Date.now() + 3_600_000).toISOString();
const longAgo = "2020-01-01T00:00:00Z";
const tokens = () => ({ token: "new", refreshToken: "r", tokenExpiryDate: inAnHour(), roles: [] });

type Answer = { status?: number; body?: unknown; headers?: Record<string, string> };
let answers: Record<string, Answer | Promise<Answer>>;
let backend: ReturnType<typeof scriptFetch>;
let store: AppStore;
const nameOf = ({ path }: SentRequest) => path.replace("/api/", "").toLowerCase();
/** Without the requests of sign-outs: the app doesn't await them, so those of an earlier test can come late. */
const sent = () => backend.sent.filter((request) => nameOf(request) !== "account/logout");

beforeEach(async () => {
  answers = {
    "user/info": { body: anna },
    "account/refresh": { body: tokens() },
    "account/login": { body: { success: true, ...tokens() } },
  };
  backend = scriptFetch((request) => answers[nameOf(request)] ?? { body: [] });
  const app = createAppStore();
  store = app.store;
  publishStore(store);
  for (const saga of [accountSaga, asyncStorageSaga, startupSaga]) app.runSaga(saga);
  resetStartupCompletion();
  beginStartup();
  // What an earlier test still asks for would hold this one back, or count as its own.
  forgetOrganizationsFetch();
  await endStoredSession();
  delete (window as { __managedConfiguration?: object }).__managedConfiguration;
});
afterEach(() => {
  vi.unstubAllGlobals();
});

async function start({ expiry, entered = true }: { expiry?: string; entered?: boolean }) {
  if (expiry) {
    await setTokenDataInStorage({
      token: "old",
      refreshToken: "r",
      tokenExpiryDate: expiry,
      roles: [],
    });
    store.dispatch(setUserInfo(anna));
  }
  if (entered) store.dispatch(setHasEnteredApp());
  render(
    <Provider store={store}>
      <LoginValidator>in</LoginValidator>
    </Provider>,
  );
  expect(screen.queryByText("in")).toBeNull();
  await screen.findByText("in", {}, { timeout: 5000 });
  return store.getState().auth;
}

const refusal = { isSignedIn: false, signedOutReasonKey: "verifyLoginError" };
const signedIn = { isSignedIn: true };

it.each([
  ["nothing stored", {}, {}, { isSignedIn: false }, []],
  ["a valid token", { expiry: inAnHour() }, {}, signedIn, ["user/info"]],
  ["an expired token", { expiry: longAgo }, {}, signedIn, ["account/refresh", "user/info"]],
  [
    "a first entry that was never finished",
    { expiry: inAnHour(), entered: false },
    {},
    signedIn,
    ["account/refresh", "user/info", "user/organizations", "user/clinics"],
  ],
  [
    "a user whom the backend no longer knows",
    { expiry: inAnHour() },
    { "user/info": { status: 401 }, "account/refresh": { status: 401 } },
    refusal,
    ["user/info", "account/refresh"],
  ],
  [
    "a rejected refresh token",
    { expiry: longAgo },
    { "account/refresh": { status: 401 } },
    refusal,
    ["account/refresh"],
  ],
])("decides with %s", async (_situation, stored, replies, expected, requests) => {
  Object.assign(answers, replies);
  expect(await start(stored)).toMatchObject(expected);
  const names = sent().map(nameOf);
  expect(names.slice(0, 2)).toEqual(requests.slice(0, 2));
  // Organizations and clinics are asked for side by side.
  expect(names.sort()).toEqual([...requests].sort());
  if (expected === refusal)
    await vi.waitFor(async () => expect((await getStoredTokenData()).token).toBeNull());
});

it.each([
  ["valid", inAnHour()],
  ["expired", longAgo],
])(
  "keeps a stored session with a %s token without a network, and checks it later",
  async (_, expiry) => {
    backend.network.isOnline = false;
    expect(await start({ expiry })).toEqual(signedIn);
    expect((await getStoredTokenData()).refreshToken).toBe("r");

    answers["account/refresh"] = answers["user/info"] = { status: 401 };
    backend.network.isOnline = true;
    await act(async () => void (await device.refresh()));
    const isOut = () => expect(store.getState().auth).toEqual(refusal);
    await act(() => vi.waitFor(isOut, { timeout: 5000 }));
  },
);

const guestPage = { body: "<h1>Welcome</h1>", headers: { "Content-Type": "text/html" } };
const isDone = () => expect(sent().map(nameOf)).toContain("user/organizations");

it.each<[string, string, Record<string, Answer>]>([
  ["renewals that fail", longAgo, { "account/refresh": { status: 503 } }],
  ["a guest network in place of the renewal", longAgo, { "account/refresh": guestPage }],
  [
    "a guest network's refusal",
    longAgo,
    { "account/refresh": { ...guestPage, status: 401 }, "package/public": guestPage },
  ],
  ["a failing user record", inAnHour(), { "user/info": { status: 500 } }],
  ["a forbidden user record", inAnHour(), { "user/info": { status: 403 } }],
  ["too many requests", inAnHour(), { "user/info": { status: 429 } }],
  [
    "a refused token that can't be renewed now",
    inAnHour(),
    { "user/info": { status: 401 }, "account/refresh": { status: 503 } },
  ],
])(
  "keeps a session through %s, and catches up by itself",
  async (_, expiry, failures) => {
    const good = { ...answers };
    Object.assign(answers, failures);
    expect(await start({ expiry })).toEqual(signedIn);
    expect(store.getState().account.userInfo).toEqual(anna);
    expect((await getStoredTokenData()).refreshToken).toBe("r");

    answers = good;
    act(() => void markStartupLoaderHidden());
    await act(() => vi.waitFor(isDone, { timeout: 10_000 }));
    expect(store.getState().auth).toEqual(signedIn);
  },
  20_000,
);

it("completes the start in time if the backend doesn't respond to any request", async () => {
  const silence = new Promise<never>(() => {});
  for (const name of Object.keys(answers)) answers[name] = silence;
  (window as { __managedConfiguration?: object }).__managedConfiguration = {
    loginUsername: "anna",
    loginPassword: "secret",
  };
  // The steps before have waited for most of the time that the whole start may take.
  beginStartup(Date.now() + 500 - LONGEST_START_MS);
  const askedAt = Date.now();
  expect(await start({ expiry: longAgo })).toEqual(signedIn);
  expect(Date.now() - askedAt).toBeLessThan(1500);
});

it("signs a managed device in automatically, and removes another user's data", async () => {
  (window as { __managedConfiguration?: object }).__managedConfiguration = {
    forceSSO: " 0 ",
    loginUsername: " ward ",
    loginPassword: " secret ",
  };
  answers["user/info"] = { body: { ...anna, id: "u2", username: "Ward" } };
  store.dispatch({ type: "account/setYourLibraryItems", payload: [{ id: 1 }] });
  expect(await start({ expiry: longAgo })).toEqual(signedIn);
  const login = sent().find((request) => nameOf(request) === "account/login");
  expect(login?.body).toEqual({ username: "ward", password: " secret " });
  expect(store.getState().account).toMatchObject({
    isMdmLogin: true,
    yourLibraryItems: [],
    userInfo: { id: "u2" },
  });
  expect((await getStoredTokenData()).token).toBe("new");
});

it("retries on a managed device after the user couldn't be loaded, even while the landing screen is shown", async () => {
  (window as { __managedConfiguration?: object }).__managedConfiguration = {
    loginUsername: "ward",
    loginPassword: "secret",
  };
  const record = answers["user/info"]!;
  answers["user/info"] = { status: 500 };
  beginStartup(Date.now() + 300 - LONGEST_START_MS);
  expect(await start({ entered: false })).toMatchObject({ isSignedIn: false });
  const isGivenUp = async () => expect((await getStoredTokenData()).token).toBeNull();
  await act(() => vi.waitFor(isGivenUp, { timeout: 6000 }));
  answers["user/info"] = record;
  const isIn = () => expect(store.getState().auth).toEqual(signedIn);
  await act(() => vi.waitFor(isIn, { timeout: 6000 }));
}, 20_000);

it("doesn't send a stored password if single sign-on is forced", async () => {
  (window as { __managedConfiguration?: object }).__managedConfiguration = {
    forceSSO: " TRUE ",
    loginUsername: "ward",
    loginPassword: "secret",
  };
  expect(await start({})).toMatchObject({ isSignedIn: false });
  expect(sent()).toEqual([]);
});

it("refreshes a returning user's account only after the start-up", async () => {
  const seen: string[] = [];
  const dispatch = store.dispatch;
  store.dispatch = ((action: { type: string }) => {
    seen.push(action.type);
    return dispatch(action);
  }) as typeof store.dispatch;
  await start({ expiry: inAnHour() });
  expect(seen).not.toContain("startup/postAuthRefreshRequested");
  markStartupLoaderHidden();
  expect(seen).toContain("startup/postAuthRefreshRequested");
});
