/*
 * Drives the app through its screens and its storage module to check that saved data survives
 * overlapping writes, a full disk and a change of layout. Where a test touches storage directly,
 * it starts the app first and requires the module afterwards, so both work on the same data.
 */
import { expect, test } from "@jest/globals";
import { endApp, press, see, startApp } from "../app";
import { diskSpace } from "../native/ExpoSQLite";
import { signIn, typeSignIn } from "../signIn";

test("reading while the app saves gives the saved values", async () => {
  await startApp();
  // The app's own instances.
  const { storage, secureStorage } =
    require("../../src/platform/storage") as typeof import("../../src/platform/storage");
  await storage.setMany({ language: "phrases" });
  await secureStorage.setItem("token", "T");
  const read: Promise<string | null>[] = [];
  for (let count = 0; count < 40; count += 1) {
    // The save is deliberately not awaited, so the two reads queued next overlap with it. The long
    // text makes each save bigger. All 80 answers must collapse to two values; a single null would
    // add a third.
    void storage.setMany({ one: `${count}`, other: "x".repeat(10_000) });
    read.push(storage.getItem("language"), secureStorage.getItem("token"));
  }
  expect(new Set(await Promise.all(read))).toEqual(new Set(["phrases", "T"]));
});

test("a phone without free storage still works, and shows each user their own log", async () => {
  const question = "Do you have pain in your back?";
  const signOut = async () => {
    await press("Go back");
    await press("Settings");
    await press("Settings");
    await press("Sign out");
  };
  await signIn();
  // Space runs out only after the first sign-in, and the test never restores it, so both later
  // sign-ins run without it too.
  diskSpace.isLeft = false;
  await press("Phrases");
  await press(/^Body/);
  await press(question);
  await see("¿Le duele la espalda?");
  await signOut();
  await typeSignIn("cleo@clinic.example");
  await press("Open session log");
  await see(/^Nothing here yet/);
  await signOut();
  await typeSignIn();
  await press("Open session log");
  await see(question);
});

test("an update finds the state that an earlier version saved as one record", async () => {
  await startApp();
  const { storage } =
    require("../../src/platform/storage") as typeof import("../../src/platform/storage");
  await storage.removeMany(await storage.keys());
  const createdAt = new Date().toISOString();
  const entries = [{ id: "a", createdAt, direction: "hcpToPatient", sourceText: "Sit down" }];
  const state = {
    settings: { userLocale: "en-US", activeTargetLocale: "ar-SA", hasEnteredApp: true },
    sessionLogging: { sessions: { a: { id: "a", createdAt, entries } } },
    _persist: { version: 17 },
  };
  const texts = Object.entries(state).map(([key, value]) => [key, JSON.stringify(value)]);
  await storage.setItem("lumaro.state", JSON.stringify(Object.fromEntries(texts)));
  // The restart makes a new process meet the old record.
  endApp();
  await startApp();
  await typeSignIn();
  await press("Open session log");
  await see("Sit down");
  await press("Go back");
  await press("Phrases");
  await press(/^Choose patient language: Arabic/);
});
