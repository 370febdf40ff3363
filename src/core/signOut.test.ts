import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { signOut } from "#/account/authSection";
import { storage } from "#/platform/storage";
import { setTokenDataInStorage, TOKEN } from "#/services/authTokenHandler";
import type { Organization, PhraseTranslation } from "#/services/records";
import { setAppTexts } from "#/texts/appTextsSection";
import { setTranslations } from "#/texts/translationsSection";
import { setHasEnteredApp, setSoundPlaySpeed } from "#/state/settingsSection";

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

it("forgets the account on sign-out, keeps the device's settings, and removes the credentials without network", async () => {
  const { store, persistor } = await import("./store");
  await persistor.flush();
  await setTokenDataInStorage("access", "refresh", "2099-01-01T00:00:00Z", ["AppUser"]);
  store.dispatch(setHasEnteredApp());
  store.dispatch(setSoundPlaySpeed(1.3));
  store.dispatch(
    setAppTexts({ culture: "en-US", appTexts: [{ name: "tryAgain", text: "Try again" }] }),
  );
  store.dispatch(
    setTranslations({ culture: "en-US", translations: [{ id: 1 } as PhraseTranslation] }),
  );
  store.dispatch({
    type: "account/setOrganization",
    payload: { id: 7, name: "Ward" } as Organization,
  });
  store.dispatch({ type: "auth/loginSuccess" });
  expect(store.getState().auth.isSignedIn).toBe(true);

  store.dispatch(signOut("verifyLoginError"));
  const { settings, entities, account, auth } = store.getState();
  expect(auth).toMatchObject({ isSignedIn: false, signedOutReasonKey: "verifyLoginError" });
  expect(account.organization).toBeFalsy();
  expect(entities.translations).toEqual({});
  expect(entities.appTexts["en-US"]).toHaveProperty("tryAgain");
  expect(settings).toMatchObject({ hasEnteredApp: true, soundPlaySpeed: 1.3 });

  await vi.waitFor(async () => expect(await storage.getItem(TOKEN)).toBeNull());
  await vi.waitFor(() =>
    expect(requests).toContainEqual({
      path: expect.stringMatching(/logout$/i),
      authorization: "Bearer access",
    }),
  );
  await persistor.flush();
  const saved = (await storage.keys()).filter((key) => key.startsWith("lumaro.state/"));
  expect(saved).toContain("lumaro.state/settings");
  for (const section of ["ui", "popup", "snackbar", "accessibility", "auth", "liveTranslate"]) {
    expect(saved).not.toContain(`lumaro.state/${section}`);
  }
});
