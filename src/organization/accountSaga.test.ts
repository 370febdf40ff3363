// @vitest-environment jsdom
import { configureStore } from "@reduxjs/toolkit";
import createSagaMiddleware from "redux-saga";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { rootReducer } from "#/core/sections";
import type { AppStore } from "#/state/RootState";
import { secureStorage } from "#/platform/storage";
import type { Clinic, InterpreterService, Organization, UserInfo } from "#/services/records";
import { publishStore } from "#/state/storeHandle";
import { ROLES } from "#/services/tokenStorage";
import { signOut } from "#/state/signOut";
import { holdRequests, settle } from "#/testing/heldRequests";
import { accountSaga } from "./accountSaga";
import * as account from "./accountSection";

let backend: ReturnType<typeof holdRequests>;

function createStore() {
  const sagas = createSagaMiddleware();
  const store = configureStore({
    reducer: rootReducer,
    middleware: (getDefault) => getDefault({ serializableCheck: false }).concat(sagas),
  });
  publishStore(store as AppStore);
  const task = sagas.run(accountSaga);
  return { ...store, stop: () => task.cancel(), account: () => store.getState().account };
}

let store: ReturnType<typeof createStore>;
beforeEach(async () => {
  backend = holdRequests();
  await secureStorage.setItem(ROLES, '["AppUser"]');
  store = createStore();
});
afterEach(() => {
  store.dispatch(signOut());
  store.stop();
});

const organization = (id: number, more: Partial<Organization> = {}) =>
  ({
    id,
    name: `o${id}`,
    type: "Team",
    isManagedManually: false,
    settings: [],
    ...more,
  }) as Organization;
const clinic = (id: number) => ({ id, username: `c${id}`, organizationId: 1 }) as Clinic;
const service = (id: string, organizationId: number) =>
  ({ id, organizationId, type: "Planned" }) as InterpreterService;

const askForOrganizations = async (onComplete?: () => void) => {
  store.dispatch(account.fetchOrganizationsRequested({ source: "test", onComplete }));
  // The stored roles are read before anything is sent.
  await vi.waitFor(() => expect(backend.waiting.length).toBeGreaterThan(0));
};

it("answers all simultaneous requests for organizations with one fetch", async () => {
  const ends: number[] = [];
  const onComplete = () => ends.push(store.account().availableClinics.length);
  for (const _ of [1, 2, 3]) await askForOrganizations(onComplete);
  await backend.answer("user/organizations", { body: [organization(1)] });
  expect(store.account().availableOrganizations).toEqual([]);
  await backend.answer("User/clinics", { body: [clinic(21), clinic(22)] });
  expect(ends).toEqual([2, 2, 2]);
  expect(backend.requests).toHaveLength(2);
  expect(store.account().availableOrganizations).toHaveLength(1);
});

it("keeps the clinics when only the organizations could be fetched", async () => {
  store.dispatch(account.setAvailableClinics([clinic(21)]));
  await askForOrganizations();
  await backend.answer("User/clinics", { status: 500 });
  await backend.answer("user/organizations", { body: [organization(1)] });
  expect(store.account().availableOrganizations).toHaveLength(1);
  expect(store.account().availableClinics).toHaveLength(1);
});

it.each([null, {}, [null], "no list"])(
  "keeps what is stored when the response is %j",
  async (body) => {
    const stored = [{ name: "md", isDefaultSelected: true }];
    store.dispatch(account.setPublicPackages(stored));
    store.dispatch(account.setYourLibraryItems([{ id: 51, contentGroupId: 13 }]));
    store.dispatch(account.fetchPublicPackages());
    store.dispatch(account.fetchYourLibraryItems());
    await settle();
    await backend.answer("package/public", { body });
    await backend.answer("user/library", { body });
    expect(store.account().publicPackages).toEqual(stored);
    expect(store.account().yourLibraryItems).toHaveLength(1);
    expect(store.getState().ui.pendingYourLibraryRequests).toBe(0);
  },
);

it("retries a failed library request until the backend answers or refuses", async () => {
  vi.useFakeTimers();
  store.dispatch(account.fetchYourLibraryItems());
  await vi.advanceTimersByTimeAsync(0);
  await (await backend.hold(1))[0]!.answer({ status: 500 });
  await vi.advanceTimersByTimeAsync(3000);
  await (await backend.hold(2))[1]!.answer({ status: 403 });
  await vi.advanceTimersByTimeAsync(60_000);
  vi.useRealTimers();
  expect(backend.count("user/library")).toBe(2);
  expect(store.account().isYourLibraryKnown).toBe(true);
});

it("leaves out incomplete organizations and clinics", async () => {
  await askForOrganizations();
  await backend.answer("user/organizations", { body: [{ id: 2 }, organization(1)] });
  await backend.answer("User/clinics", { body: [{ id: 22, organizationId: 1 }, clinic(21)] });
  const { availableOrganizations, availableClinics } = store.account();
  expect([...availableOrganizations, ...availableClinics].map(({ id }) => id)).toEqual([1, 21]);
});

it("shows internal administrators the manually managed organizations only", async () => {
  await secureStorage.setItem(ROLES, '["AppUser","UserAdmin"]');
  await askForOrganizations();
  expect(backend.requests[0]).toContain("includePersonalOrganizations=false");
  await backend.answer("User/clinics", { body: [] });
  await backend.answer("user/organizations", {
    body: [organization(4), organization(6, { isManagedManually: true })],
  });
  expect(store.account().availableOrganizations.map(({ id }) => id)).toEqual([6]);
});

it("never stores a response for the next user, and fetches anew for them", async () => {
  let hasEnded = false;
  await askForOrganizations(() => (hasEnded = true));
  store.dispatch(account.fetchUserInfoRequested({ source: "test" }));
  store.dispatch(account.fetchYourLibraryItems());
  store.dispatch(account.fetchSelectedPackageKeys());
  await settle();
  store.dispatch(signOut());
  await settle();
  expect(hasEnded).toBe(true);

  store.dispatch(account.fetchSelectedPackageKeys());
  await settle();
  expect(backend.count("user/settings")).toBe(2);
  store.dispatch(account.fetchUserInfoRequested({ source: "test" }));
  await askForOrganizations();
  await vi.waitFor(() => expect(backend.count("user/organizations")).toBe(2));
  for (const owner of ["former", "next"]) {
    await backend.answer("user/organizations", { body: [organization(1, { name: owner })] });
    await backend.answer("User/clinics", { body: [clinic(21)] });
    await backend.answer("User/info", { body: { id: owner } satisfies Partial<UserInfo> });
    if (owner === "next") break;
    await backend.answer("user/library", { body: [{ id: 1, playlistId: 1 }] });
    expect(store.account()).toEqual(account.initialAccountState);
  }
  expect(store.account().availableOrganizations[0]?.name).toBe("next");
  expect(store.account().userInfo?.id).toBe("next");
});

it("keeps a record that was changed while an older one was loading", async () => {
  const user = { id: "u1", isConsentingToEmailMarketing: false } as UserInfo;
  const changed = { ...user, isConsentingToEmailMarketing: true };
  store.dispatch(account.setUserInfo(user));
  store.dispatch(account.fetchUserInfoRequested({ source: "test" }));
  await settle();
  store.dispatch(account.setUserInfo(changed));
  await backend.answer("User/info", { body: user });
  expect(store.account().userInfo).toEqual(changed);
});

it("shows interpreters of the current organization only", async () => {
  const fetchFor = (id: number) => {
    store.dispatch(account.setOrganization(organization(id)));
    store.dispatch(account.fetchInterpreterServices(id));
  };
  const shown = () => store.account().interpreterServices.map(({ id }) => id);
  fetchFor(1);
  await backend.answer("organization/1/", { body: [service("a", 1)] });
  fetchFor(1);
  await backend.answer("organization/1/", { status: 500 });
  expect(shown()).toEqual(["a"]);

  fetchFor(1);
  store.dispatch(account.setOrganization(organization(4)));
  await backend.answer("organization/1/", { body: [service("late", 1)] });
  expect(shown()).toEqual(["a"]);
  fetchFor(4);
  await backend.answer("organization/4/", "no connection");
  expect(shown()).toEqual([]);

  fetchFor(4);
  await backend.answer("organization/4/", { body: [{ id: "b", type: "Planned" }] });
  expect(store.account().interpreterServices).toMatchObject([service("b", 4)]);
});

it.each([
  { settings: {}, keys: null },
  { settings: { SelectedPackageKeys: null }, keys: null },
  { settings: { SelectedPackageKeys: "" }, keys: [] },
  { settings: { SelectedPackageKeys: "md-free,md-paid" }, keys: ["md"] },
  { settings: { selectedPackageKeys: '["kids","other","md"]' }, keys: ["md", "kids"] },
  { settings: undefined, keys: ["stored"] },
])("reads the package choice $settings as $keys", async ({ settings, keys }) => {
  store.dispatch(account.setSelectedPackageKeys(["stored"]));
  store.dispatch(
    account.setPublicPackages([
      { name: "kids", sortOrder: 2, isDefaultSelected: false },
      { name: "md", sortOrder: 1, isDefaultSelected: true },
    ]),
  );
  store.dispatch(account.fetchSelectedPackageKeys());
  await settle();
  await backend.answer("user/settings", settings ? { body: settings } : { status: 500 });
  expect(store.account().selectedPackageKeys).toEqual(keys);
  expect(store.account().hasResolvedSelectedPackageKeysFromAccount).toBe(true);
});

it("reverts a package choice that wasn't saved, but never a later one", async () => {
  const choose = async (keys: string[] | null) => {
    store.dispatch(account.persistSelectedPackageKeys(keys));
    await settle();
  };
  await choose(["md", "kids"]);
  expect(store.account().selectedPackageKeys).toEqual(["md", "kids"]);
  await choose(null);
  await choose(["emergency"]);
  expect(backend.changes).toEqual(["kids,md"]);
  await backend.answer("user/settings", { status: 500 });
  expect(store.account().selectedPackageKeys).toEqual(["emergency"]);
  await backend.answer("user/settings", { status: 204 });
  expect(backend.changes).toEqual(["kids,md", "DELETE", "emergency"]);
  await backend.answer("user/settings", "no connection");
  await backend.answer("user/settings", "no connection");
  expect(store.account().selectedPackageKeys).toBeNull();
});

it("reads the stored choice when the response to a package choice got lost", async () => {
  store.dispatch(
    account.setPublicPackages([{ name: "kids", sortOrder: 1, isDefaultSelected: false }]),
  );
  store.dispatch(account.persistSelectedPackageKeys(["kids"]));
  await backend.answer("user/settings", "no connection");
  expect(store.account().selectedPackageKeys).toEqual(["kids"]);
  await backend.answer("user/settings", { body: { SelectedPackageKeys: "kids" } });
  expect(store.account().selectedPackageKeys).toEqual(["kids"]);
});
