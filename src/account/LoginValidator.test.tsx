import { combineReducers, configureStore, type Middleware } from "@reduxjs/toolkit";
import { act, cleanup, render, screen } from "@testing-library/react";
import { Provider } from "react-redux";
import createSagaMiddleware from "redux-saga";
import { afterEach, beforeEach, expect, it, vi } from "vitest";

vi.hoisted(() => {
  process.env.EXPO_PUBLIC_TARGET = "android";
});

import { signOut } from "#/state/signOut";
import { markStartupLoaderHidden, resetStartupCompletion } from "#/state/startupCompletion";
import { setHasEnteredApp, settingsReducer } from "#/state/settingsSection";
import { publishStore } from "#/state/storeHandle";
import type { AppStore } from "#/core/store";
import { accountReducer, setUserInfo } from "#/organization/accountSection";
import { accountSaga } from "#/organization/accountSaga";
import { network as device } from "#/platform/network";
import {
  endStoredSession,
  getStoredTokenData,
  setTokenDataInStorage,
} from "#/services/authTokenHandler";
import type { UserInfo } from "#/services/records";
import { scriptFetch, type SentRequest } from "#/services/scriptedFetch";
import { authReducer } from "./authSection";
import { LoginValidator } from "./LoginValidator";

const anna = { id: "u1", username: "anna", isClinicAccount: false } as UserInfo;
const inAnHour = () => new Date(Date.now() + 3_600_000).toISOString();
const longAgo = "2020-01-01T00:00:00Z";
const tokens = () => ({ token: "new", refreshToken: "r", tokenExpiryDate: inAnHour(), roles: [] });

/** What the core does on every sign-out. */
const goodbye: Middleware = () => (next) => (action) => {
  const result = next(action);
  if (signOut.match(action)) void endStoredSession();
  return result;
};

let answers: Record<string, { status?: number; body?: unknown }>;
let backend: ReturnType<typeof scriptFetch>;
let store: AppStore;
const nameOf = ({ path }: SentRequest) => path.replace("/api/", "").toLowerCase();
/** Without farewells: nobody waits for them, so that of an earlier test can come late. */
const sent = () => backend.sent.filter((request) => nameOf(request) !== "account/logout");

beforeEach(async () => {
  answers = {
    "user/info": { body: anna },
    "account/refresh": { body: tokens() },
    "account/login": { body: { success: true, ...tokens() } },
  };
  backend = scriptFetch((request) => answers[nameOf(request)] ?? { body: [] });
  const sagas = createSagaMiddleware();
  store = configureStore({
    reducer: combineReducers({
      settings: settingsReducer,
      auth: authReducer,
      account: accountReducer,
    }),
    middleware: (getDefault) => getDefault({ serializableCheck: false }).concat(sagas, goodbye),
  }) as unknown as AppStore;
  publishStore(store);
  sagas.run(accountSaga);
  resetStartupCompletion();
  await endStoredSession();
  delete (window as { __managedConfiguration?: object }).__managedConfiguration;
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

async function start({ expiry, entered = true }: { expiry?: string; entered?: boolean }) {
  if (expiry) {
    await setTokenDataInStorage("old", "r", expiry, []);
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
  expect(sent().map(nameOf)).toEqual(requests);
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

    answers["user/info"] = { status: 403 };
    backend.network.isOnline = true;
    await act(async () => void (await device.refresh()));
    await vi.waitFor(() => expect(store.getState().auth).toEqual(refusal));
  },
);

it("takes no failed renewal for a refusal when the network has just come back", async () => {
  backend.network.isOnline = false;
  await start({ expiry: longAgo });
  answers["account/refresh"] = { status: 503 };
  answers["user/info"] = { status: 401 };
  backend.network.isOnline = true;
  await act(async () => void (await device.refresh()));
  await vi.waitFor(() => expect(sent()).toHaveLength(3));
  await act(() => new Promise((resolve) => setTimeout(resolve, 300)));
  expect(sent().map(nameOf)).toEqual(Array(3).fill("account/refresh"));
  expect(store.getState().auth).toEqual(signedIn);
});

it("signs a managed device in by itself, and leaves nothing of another user there", async () => {
  (window as { __managedConfiguration?: object }).__managedConfiguration = {
    forceSSO: " 0 ",
    loginUsername: " ward ",
    loginPassword: " secret ",
  };
  answers["user/info"] = { body: { ...anna, id: "u2", username: "Ward" } };
  store.dispatch({ type: "account/setYourLibraryItems", payload: [{ id: 1 }] });
  expect(await start({ expiry: longAgo })).toEqual(signedIn);
  expect(sent()[0]?.body).toEqual({ username: "ward", password: " secret " });
  expect(store.getState().account).toMatchObject({
    isMdmLogin: true,
    yourLibraryItems: [],
    userInfo: { id: "u2" },
  });
  expect((await getStoredTokenData()).token).toBe("new");
});

it("sends nothing of a stored password where single sign-on is forced", async () => {
  (window as { __managedConfiguration?: object }).__managedConfiguration = {
    forceSSO: " TRUE ",
    loginUsername: "ward",
    loginPassword: "secret",
  };
  expect(await start({})).toMatchObject({ isSignedIn: false });
  expect(sent()).toEqual([]);
});

it("brings a returning user's account up to date only once the app stands", async () => {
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
