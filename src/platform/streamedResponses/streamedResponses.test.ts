/*
 * Checks how `fetchStreamed` treats a response that arrives whole, in pieces or cut short.
 * `answer` sets what the mocked package returns, `readAll` reads it to the end as text, and the
 * global `fetch` is replaced by one that counts the repeated requests.
 */
import { beforeEach, expect, it, vi } from "vitest";

/**
 * Hoisted, since `vi.mock` runs before the imports and its factory needs this mock by then.
 */
const begin = vi.hoisted(() => vi.fn());
vi.mock("expo/fetch", () => ({ fetch: begin }));

import { fetchStreamed } from ".";

const bytes = (text: string) => new TextEncoder().encode(text);
const settle = () => new Promise((resolve) => setTimeout(resolve, 5));

/** Mocks the package's response: `early` has arrived before the first read, the rest arrives during reading. */
function answer(length: number | undefined, early: string, ...later: string[]) {
  begin.mockResolvedValue({
    ok: true,
    status: 200,
    type: "default",
    headers: new Headers(length === undefined ? {} : { "Content-Length": `${length}` }),
    body: new ReadableStream({
      // Without later pieces the stream closes at once, so it has ended by the first read. Each
      // later piece waits 5 ms, which outlasts the `wait(0)` after that read, so the response
      // still counts as arriving.
      async pull(stream) {
        stream.enqueue(bytes(early));
        for (const piece of later) {
          await settle();
          stream.enqueue(bytes(piece));
        }
        stream.close();
      },
    }),
  });
}

async function readAll(): Promise<string> {
  const reader = (await fetchStreamed("https://sounds.test/a", {})).body?.getReader();
  let text = "";
  for (;;) {
    const { done, value } = await reader!.read();
    if (done) return text;
    text += new TextDecoder().decode(value);
  }
}

/**
 * Makes a new response for each call, since a body can be read only once.
 */
const whole = vi.fn(async () => new Response("the whole speech"));
beforeEach(() => {
  whole.mockClear();
  vi.stubGlobal("fetch", whole);
});

it.each([
  ["with a content length", () => answer(16, "the whole speech"), 0],
  ["that is streamed without a length", () => answer(undefined, "the whole", " speech"), 0],
  [
    "that ended before the first read, by requesting it again",
    () => answer(undefined, "the wh"),
    1,
  ],
])("returns a response %s", async (_what, arrive, askedAgain) => {
  arrive();
  expect(await readAll()).toBe("the whole speech");
  expect(whole).toHaveBeenCalledTimes(askedAgain);
});

// 6 bytes arrive where 16 were announced, so the read that finds the end rejects.
it("rejects when the response breaks off", async () => {
  answer(16, "the wh");
  await expect(readAll()).rejects.toThrow("broke off");
});
