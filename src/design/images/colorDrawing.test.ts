// @vitest-environment jsdom
import { afterEach, expect, test, vi } from "vitest";
import { colorDrawing } from "./colorDrawing";

afterEach(() => vi.unstubAllGlobals());

/**
 * Replaces the global `fetch` with one that hands out the replies in order. An Error is thrown
 * instead of returned, and so is any call after the last reply.
 */
function serve(...replies: (Response | Error)[]) {
  const fetch = vi.fn(async () => {
    const reply = replies.shift();
    if (!reply || reply instanceof Error) throw reply ?? new Error("asked too often");
    return reply;
  });
  vi.stubGlobal("fetch", fetch);
  return fetch;
}

const drawing =
  '<svg xmlns="http://www.w3.org/2000/svg"><path fill="currentColor" d="M0 0h1"/></svg>';

test("writes the colour into the drawing and fetches it once for all colours", async () => {
  const fetch = serve(new Response(drawing));
  // Both calls start before the reply is there, so the second has to share the first one's
  // request. The second colour would close the attribute if it weren't escaped.
  const [blue, red] = await Promise.all([
    colorDrawing("https://x.test/a.svg", "#00f"),
    colorDrawing("https://x.test/a.svg", '"><script>'),
  ]);
  expect(decodeURIComponent(blue)).toMatch(/^data:image\/svg\+xml,<svg [^>]*color="#00f"/);
  expect(decodeURIComponent(red)).not.toContain("<script>");
  expect(fetch).toHaveBeenCalledTimes(1);
});

test("what can't be read or is no drawing is left to the image element, and asked for again", async () => {
  // The first two failures must drop the address from the cache, or the later replies would never
  // be fetched.
  serve(new Error("offline"), new Response("gone", { status: 404 }), new Response("<html/>"));
  const address = "https://x.test/b.svg";
  for (let attempt = 0; attempt < 3; attempt++)
    expect(await colorDrawing(address, "#00f")).toBe(address);
});
