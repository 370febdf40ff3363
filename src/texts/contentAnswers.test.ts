import { afterEach, expect, it, vi } from "vitest";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { requestContent } from "./contentAnswers";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("gives long lists the time that a slow network needs to bring them", async () => {
  let finish = () => {};
  vi.stubGlobal("fetch", async (_: string, { signal }: RequestInit) => {
    const body = new ReadableStream({
      start(stream) {
        signal?.addEventListener("abort", () => stream.error(signal.reason));
        finish = () => {
          stream.enqueue(new TextEncoder().encode("[7]"));
          stream.close();
        };
      },
    });
    return new Response(body);
  });
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const response = await requestContent(ApiEndpoints.getPhrases("en-US"));
  vi.advanceTimersByTime(150_000);
  finish();
  vi.useRealTimers();
  expect(await response.json()).toEqual([7]);
});
