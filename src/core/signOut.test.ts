// @vitest-environment jsdom
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { storage } from "#/platform/storage";
import { setTokenDataInStorage, TOKEN } from "#/services/authTokenHandler";
import { setSoundPlaySpeed } from "#/state/settingsSection";
import { signOut } from "#/state/signOut";
import { rootReducer } from "./sections";
import type { RootState } from "#/state/RootState";
import { persistor, store } from "./store";

/** The sections that their own reducers keep at a sign-out. (The store empties the session log.) */
const ofTheDevice = [
  "settings",
  "modelLoading",
  "accessibility",
  "entities.languages",
  "entities.appTexts",
  "sound.downloadedSounds",
  "sound.offlineLanguages",
  "personalization",
  "snackbar",
  "liveTranslatePersisted",
  "sessionLogging",
];

type Sections = Record<string, unknown>;
const groups = ["entities", "sound"];
const mapSections = (state: Sections, change: (section: unknown) => unknown): Sections =>
  Object.fromEntries(
    Object.entries(state).map(([name, value]) => [
      name,
      groups.includes(name) ? mapSections(value as Sections, change) : change(value),
    ]),
  );

it("leaves nothing of the account in any section, and keeps what belongs to the device", () => {
  const trace = "of the former user";
  const initial = rootReducer(undefined, { type: "start" });
  const filled = mapSections(initial, (section) => ({ ...(section as object), trace }));
  const state: Sections = rootReducer(filled as unknown as RootState, signOut());
  const names = Object.entries(state).flatMap(([name, value]) =>
    groups.includes(name) ? Object.keys(value as object).map((inner) => `${name}.${inner}`) : name,
  );
  const holdsTrace = (name: string) => {
    const [top, inner] = name.split(".") as [string, string | undefined];
    const section = inner ? (state[top] as Sections)[inner] : state[top];
    return !!section && Object.hasOwn(section, "trace");
  };
  expect(names.filter(holdsTrace)).toEqual(ofTheDevice);
});

const requests: { path: string; authorization: string | null }[] = [];

beforeAll(() => {
  vi.stubGlobal("fetch", async (address: string, request?: RequestInit) => {
    const { pathname } = new URL(address, "http://localhost");
    requests.push({
      path: pathname,
      authorization: new Headers(request?.headers).get("Authorization"),
    });
    throw new TypeError("No network");
  });
});
afterAll(() => vi.unstubAllGlobals());

it("removes the credentials without a network, and saves no section that belongs to the run", async () => {
  await persistor.restored;
  await setTokenDataInStorage({
    token: "access",
    refreshToken: "refresh",
    tokenExpiryDate: "2099-01-01T00:00:00Z",
    roles: ["AppUser"],
  });
  store.dispatch(setSoundPlaySpeed(1.3));
  store.dispatch(signOut("verifyLoginError"));
  await vi.waitFor(async () => expect(await storage.getItem(TOKEN)).toBeNull());
  await vi.waitFor(() =>
    expect(requests).toContainEqual({
      path: expect.stringMatching(/logout$/i),
      authorization: "Bearer access",
    }),
  );
  const saved = await vi.waitFor(async () => {
    const keys = await storage.keys();
    expect(keys).toContain("lumaro.state/settings");
    return keys;
  });
  for (const section of ["ui", "popup", "snackbar", "accessibility", "auth", "liveTranslate"]) {
    expect(saved).not.toContain(`lumaro.state/${section}`);
  }
});
