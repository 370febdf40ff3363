// @vitest-environment jsdom
import { afterEach, expect, it, vi } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { scriptFetch } from "#/testing/scriptedFetch";
import { publishStore } from "#/state/storeHandle";
import { fetchOrganizations, forgetOrganizationsFetch } from "./fetchOrganizations";

afterEach(() => {
  forgetOrganizationsFetch();
  vi.unstubAllGlobals();
});

const ward = { id: 21, username: "Ward", organizationId: 1 };
const hospital = { id: 1, name: "Hospital", type: "Team", role: "AppUser", settings: [] };

it.each([
  ["/api/user/organizations", { status: 503 }],
  ["/api/User/clinics", "no connection" as const],
])("asks again by itself when %s fails once", async (failing, failure) => {
  const { store } = createAppStore();
  publishStore(store);
  let failures = 0;
  const { sent } = scriptFetch(({ path }) => {
    if (path === failing && failures++ === 0) return failure;
    return { body: [path.endsWith("clinics") ? ward : hospital] };
  });
  // Waits only for the first response, not for the retries.
  await fetchOrganizations();
  expect(sent).toHaveLength(2);

  const isKnown = () => {
    const { availableOrganizations, availableClinics } = store.getState().account;
    expect([availableOrganizations, availableClinics]).toMatchObject([[{ id: 1 }], [{ id: 21 }]]);
  };
  expect(isKnown).toThrow();
  await vi.waitFor(isKnown, { timeout: 4000 });
  expect(sent).toHaveLength(4);
});

it("ignores a first empty response, and believes the second", async () => {
  const { store } = createAppStore();
  publishStore(store);
  let empty = 0;
  scriptFetch(({ path }) => {
    if (path.endsWith("organizations")) return { body: [hospital] };
    return { body: empty-- > 0 ? [] : [ward] };
  });
  const clinics = () => store.getState().account.availableClinics;
  await fetchOrganizations();
  empty = 1;
  await fetchOrganizations();
  expect(clinics()).toMatchObject([{ id: 21 }]);
  empty = 2;
  await fetchOrganizations();
  expect(clinics()).toEqual([]);
});
