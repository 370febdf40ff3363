// @vitest-environment jsdom
import { beforeEach, describe, expect, it, vi } from "vitest";

// Runs before the imports below, since vitest moves this block above them. The variables must be
// set by the time those modules are first evaluated.
vi.hoisted(() => {
  process.env.EXPO_PUBLIC_API_TOKEN = "00000000-0000-4000-8000-000000000001";
  process.env.EXPO_PUBLIC_API_BASE_URL = "https://backend.test/";
});

import { ApiEndpoints } from "#/services/apiEndpoints";
import { setTokenDataInStorage } from "#/services/authTokenHandler";
import { callLmrApi, getApiHeaderHashToken } from "#/services/backendClient";
import { scriptFetch } from "#/testing/scriptedFetch";

describe("addresses", () => {
  // Values are encoded one by one: the slash in "a/b?c#d é" becomes %2F, so the value stays a
  // single path segment. In a list, empty names are dropped and the commas between names stay
  // plain, while a comma inside a name becomes %2C. A list with nothing left adds no parameter.
  it.each([
    [ApiEndpoints.getLanguages("en-US"), "/api/Language/list/en-US?applicationName=app"],
    [ApiEndpoints.getDevice("a/b?c#d é"), "/api/Device/a%2Fb%3Fc%23d%20%C3%A9"],
    [ApiEndpoints.getPhraseImages(["md", "", "a,b"]), "/api/phrase/images?packages=md,a%2Cb"],
    [ApiEndpoints.getPhrases("en-US", [""]), "/api/phrase/app?cultureCode=en-US"],
    [ApiEndpoints.getPublicPackage(), "/api/package/public"],
    [
      ApiEndpoints.getContentHighlights("sv-SE", { endDate: "2026-01-02" }),
      "/api/contenthighlight/app?cultureCode=sv-SE&highlightType=NewContent&applicationName=app&endDate=2026-01-02",
    ],
    [ApiEndpoints.invite(), "/api/invite"],
    [ApiEndpoints.clinicPlaylist(3, 7), "/api/clinic/3/playlist/7"],
    [
      ApiEndpoints.search("ont & feber", "sv&x=1", true),
      "/api/search?s=ont%20%26%20feber&lang=sv%26x%3D1",
    ],
  ])("%s", (address, expected) => {
    expect(address).toBe(`https://backend.test${expected}`);
  });

  // Encoding can't help here: it leaves dots as they are, and a URL parser resolves a ".." segment
  // to its parent.
  it("refuses a value that would lead to another endpoint", () => {
    expect(() => ApiEndpoints.clinicUser(1, "..")).toThrow(RangeError);
  });
});

describe("signature", () => {
  it.each([
    [
      "/api/Language/list/en-US?applicationName=app",
      "031ec6427ee4d212a6c62ef17d02ac4679c87d389063f7259646d3eb4fdc3bda",
    ],
    ["/api/account/refresh", "0c640de7e3990e6f51a16a4323a70d5a8a672b11d9fa75cca8e3b994a244c765"],
    [
      "/api/search?s=x&lang=en-US",
      "4001e08ed328a4ea516dbf27bffba01bee8d89903224edffc39b500bf6fbd719",
    ],
  ])("of %s is the backend's", async (path, signature) => {
    expect(await getApiHeaderHashToken(`https://backend.test${path}`)).toBe(signature);
    // Takes the other branch of `pathOf`, which strips scheme, host and port by pattern instead of
    // by the configured base. Both must leave the same path, beginning with its slash, or the
    // hashes differ.
    expect(await getApiHeaderHashToken(`https://elsewhere.test:8080${path}`)).toBe(signature);
  });
});

describe("requests", () => {
  // The expiry is 60 s away and the margin 15 s, so `getToken` hands out "T" without a renewal
  // that would show up among the sent requests. Storing tokens also drops the failure pause of an
  // earlier test.
  beforeEach(() =>
    setTokenDataInStorage({
      token: "T",
      refreshToken: "R",
      tokenExpiryDate: new Date(Date.now() + 60_000).toISOString(),
      roles: [],
    }),
  );

  it("carry the backend's headers and the token", async () => {
    // Any status but 401 is passed on after one request; a 401 would start a renewal.
    const { sent } = scriptFetch(() => ({ status: 409 }));
    localStorage.setItem("deviceKey", "D");
    const response = await callLmrApi(ApiEndpoints.deleteAccount(), {
      method: "DELETE",
      data: "123456",
      organizationId: 4,
    });
    expect(response.status).toBe(409);
    expect(sent).toHaveLength(1);
    // The body goes out as JSON text with quotes and is compared here in decoded form. Headers
    // that aren't listed, such as App-Version, are ignored by this match.
    expect(sent[0]).toMatchObject({
      method: "DELETE",
      body: "123456",
      headers: {
        "Api-Version": "3.0",
        "Device-Key": "D",
        ukey: await getApiHeaderHashToken(ApiEndpoints.deleteAccount()),
        Authorization: "Bearer T",
        "Organization-Id": "4",
        "Content-Type": "application/json",
      },
    });
  });

  it("can be sent without a token, and leave the type of form data to the browser", async () => {
    const { sent } = scriptFetch(() => ({}));
    await callLmrApi(ApiEndpoints.detectLanguage(), {
      method: "POST",
      data: new FormData(),
      skipAuth: true,
    });
    expect(sent[0]?.body).toBeInstanceOf(FormData);
    // The exact list shows what is absent: Authorization, although a token is stored, and
    // Content-Type, because the browser has to add the multipart boundary itself.
    expect(Object.keys(sent[0]?.headers ?? {})).toEqual([
      "Api-Version",
      "App-Version",
      "Device-Key",
      "ukey",
    ]);
  });

  it("end when the caller aborts them, and when no response arrives", async () => {
    const answerNever = (_: string, { signal }: RequestInit) =>
      new Promise<Response>((_resolve, reject) => {
        signal?.addEventListener("abort", () => reject(signal.reason as Error));
        // A signal that is already aborted fires no further event, so the listener alone would
        // leave the promise pending.
        if (signal?.aborted) reject(signal.reason as Error);
      });
    vi.stubGlobal("fetch", vi.fn(answerNever));
    const search = new AbortController();
    const given = callLmrApi(ApiEndpoints.getIcons(), { skipAuth: true, signal: search.signal });
    // The headers are prepared asynchronously. Waiting for the call makes sure that the abort hits
    // a request under way.
    await vi.waitFor(() => expect(fetch).toHaveBeenCalledOnce());
    search.abort(new Error("A newer search"));
    await expect(given).rejects.toThrow("A newer search");

    vi.useFakeTimers({ toFake: ["setTimeout"] });
    const endOf = async (data?: string) => {
      const ended = vi.fn();
      const before = vi.getTimerCount();
      void callLmrApi(ApiEndpoints.speechToText(), { skipAuth: true, data }).catch(ended);
      // The time limits start only after the headers are ready. Advancing the clock earlier would
      // find no timer to fire.
      await vi.waitFor(() => expect(vi.getTimerCount()).toBeGreaterThan(before));
      return ended;
    };
    // Without a method both count as GET, with a limit of 20 s. The recording is 3,200,002
    // characters as JSON, which adds 100,001 ms at 32 bytes per ms. So after 60 s only the short
    // request has ended, and the other follows at about 120 s.
    const [short, recording] = [await endOf(), await endOf("x".repeat(3_200_000))];
    await vi.advanceTimersByTimeAsync(60_000);
    expect([short, recording].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
    await vi.advanceTimersByTimeAsync(101_000);
    vi.useRealTimers();
    expect(recording).toHaveBeenCalledWith(new Error("No answer in time."));
  });

  it("end when a response stops arriving", async () => {
    vi.stubGlobal("fetch", async (_: string, { signal }: RequestInit) => {
      // The response begins at once, but its body never closes, so only the limit for loading can
      // end it.
      const body = new ReadableStream({
        start: (stream) => signal?.addEventListener("abort", () => stream.error(signal.reason)),
      });
      return new Response(body);
    });
    // `clearTimeout` must be faked too: the real one wouldn't cancel the faked 20 s limit for the
    // response to begin, and that one would abort the body instead of the 60 s limit for loading.
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    const response = await callLmrApi(ApiEndpoints.userInfo(), { skipAuth: true });
    // Attached before the clock moves, so that the rejection already has a handler when it occurs.
    const outcome = expect(response.json()).rejects.toThrow("No answer in time.");
    vi.advanceTimersByTime(60_000);
    vi.useRealTimers();
    await outcome;
  });
});
