// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createContentStore } from "#/testing/contentStore";
import { askForPhrases } from "./contentRequests";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

beforeEach(() => createContentStore().stop());

it("gives long lists more time to arrive", async () => {
  let finish = () => {};
  let begin = () => {};
  const begun = new Promise<void>((resolve) => (begin = resolve));
  vi.stubGlobal("fetch", async (_: string, { signal }: RequestInit) => {
    const body = new ReadableStream({
      start(stream) {
        // An abort breaks the body off, so a time limit that is too short makes the answer fail.
        signal?.addEventListener("abort", () => stream.error(signal.reason));
        finish = () => {
          stream.enqueue(new TextEncoder().encode('[{"id":7}]'));
          stream.close();
        };
      },
    });
    setImmediate(begin);
    return new Response(body);
  });
  // Only the timeouts are faked. `setImmediate` stays real and can still report that the request
  // has begun.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const answer = askForPhrases("en-US");
  await begun;
  // 150 seconds are less than the 180 seconds that a long list may take, so the body is still open
  // when `finish` sends it.
  vi.advanceTimersByTime(150_000);
  finish();
  vi.useRealTimers();
  expect(await answer).toMatchObject({ ok: true, value: { culture: "en-US", list: [{ id: 7 }] } });
});
