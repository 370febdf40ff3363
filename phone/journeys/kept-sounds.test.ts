import { expect, test } from "@jest/globals";
import { control, startApp } from "../app";

test("a sound is requested with exactly the address that the hub has signed", async () => {
  await startApp();
  const { keptSounds } =
    require("../../src/platform/keptSounds") as typeof import("../../src/platform/keptSounds");
  const path = "/files/images/heart.svg";
  const { signal } = new AbortController();
  const sound = await keptSounds.fetch(`${control.origin}${path}?sv=2026&sig=a%2Bb%3D`, signal);
  expect(Buffer.from(sound).toString()).toContain("<svg");
  const [asked] = await control.requests("GET", path);
  expect(asked?.query).toEqual({ sv: "2026", sig: "a+b=" });
  await expect(keptSounds.fetch(`${control.origin}/files/speech/none.wav`, signal)).rejects.toThrow(
    "404",
  );
});
