// @vitest-environment jsdom
import { afterAll, beforeEach, expect, it, vi } from "vitest";

vi.hoisted(() => {
  process.env.EXPO_PUBLIC_API_BASE_URL = "https://backend.test/";
});

import { files } from "#/platform/files";
import { fetchSound, isSoundKept, soundDirectory, type PhraseSound } from "./soundFiles";

const address = "https://sounds.test/es102f";
const page = { headers: { "Content-Type": "text/html" } };
let answers: Record<string, () => Response> = {};
const asked: string[] = [];

beforeEach(async () => {
  asked.length = 0;
  await files.remove(soundDirectory);
  vi.stubGlobal("fetch", async (url: string, request?: RequestInit) => {
    asked.push(url);
    // What ordinary file storage does when a browser asks whether headers may be sent.
    if (url === address && [...new Headers(request?.headers)].length > 0)
      throw new TypeError("Failed to fetch");
    const answer = answers[new URL(url).hostname];
    if (!answer) throw new TypeError("Failed to fetch");
    return answer();
  });
});
afterAll(() => vi.unstubAllGlobals());

const sound = (soundChecksum = "es102f"): PhraseSound => ({
  labelId: 102,
  culture: "es-ES",
  variant: { type: "Feminine", text: "", soundChecksum },
});

it("requests a recording by its variant, once for concurrent calls", async () => {
  answers = {
    "backend.test": () => new Response(address),
    "sounds.test": () => new Response("sound"),
  };
  const outcomes = await Promise.all([fetchSound(sound()), fetchSound(sound())]);
  expect(outcomes).toEqual([{ outcome: "kept" }, { outcome: "kept" }]);
  expect(asked).toEqual([
    "https://backend.test/api/label/102/es-ES/sound?preferredVariant=Feminine",
    address,
  ]);
  expect(await isSoundKept(sound())).toBe(true);
});

const torn = () =>
  new Response(
    new ReadableStream({
      start(controller) {
        controller.enqueue(new TextEncoder().encode("sou"));
        controller.error(new Error("reset"));
      },
    }),
  );

it.each<[string, string, Record<string, () => Response>]>([
  ["no connection", "failed", {}],
  ["no recording", "none", { "backend.test": () => new Response(null, { status: 404 }) }],
  [
    "the backend's own page for no recording",
    "none",
    { "backend.test": () => new Response("<h1>Not found</h1>", { status: 404, ...page }) },
  ],
  ["a guest network's page", "failed", { "backend.test": () => new Response("<h1>Hi</h1>", page) }],
  ["a failing backend", "failed", { "backend.test": () => new Response(address, { status: 500 }) }],
  ["no web address", "failed", { "backend.test": () => new Response("file:///etc/passwd") }],
  [
    "no such file",
    "none",
    {
      "backend.test": () => new Response(address),
      "sounds.test": () => new Response("", { status: 404 }),
    },
  ],
  [
    "a guest network's page in place of the sound",
    "failed",
    { "backend.test": () => new Response(address), "sounds.test": () => new Response("", page) },
  ],
  [
    "a torn download",
    "failed",
    { "backend.test": () => new Response(address), "sounds.test": torn },
  ],
])("keeps nothing after %s", async (_case, outcome, given) => {
  answers = given;
  expect(await fetchSound(sound())).toMatchObject({ outcome });
  expect(await isSoundKept(sound())).toBe(false);
});

it("gives up a dead connection, so that the next call gets a new one", async () => {
  answers = {
    "backend.test": () => new Response(address),
    "sounds.test": () => new Response(new ReadableStream()),
  };
  expect(await fetchSound(sound(), 50)).toMatchObject({ outcome: "failed" });
  answers["sounds.test"] = () => new Response("sound");
  expect(await fetchSound(sound(), 50)).toEqual({ outcome: "kept" });
});

it.each([null, "", "..", "a/b", "..\\b"])("takes the name %j for no recording", async (name) => {
  expect(await fetchSound(sound(name as string))).toEqual({ outcome: "none" });
  expect(await isSoundKept(sound(name as string))).toBe(false);
  expect(asked).toEqual([]);
});
