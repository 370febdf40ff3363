import { vi } from "vitest";

export interface SentRequest {
  method: string;
  path: string;
  query: string;
  headers: Record<string, string>;
  body: unknown;
}
/** A string is sent unchanged, everything else as JSON. */
export type Answer =
  | { status?: number; body?: unknown; headers?: Record<string, string> }
  | "no connection";

/** For tests: answers all requests by a function, and lists them in order. */
export function scriptFetch(answer: (request: SentRequest) => Answer | Promise<Answer>) {
  const sent: SentRequest[] = [];
  const network = { isOnline: true };
  vi.stubGlobal("fetch", async (address: string, init: RequestInit = {}) => {
    if (!network.isOnline) throw new TypeError("Failed to fetch");
    const url = new URL(address);
    // The app checks this way whether the internet can be reached.
    if (init.method === "HEAD") return new Response(null);
    const request: SentRequest = {
      method: init.method ?? "GET",
      path: url.pathname,
      query: url.search,
      headers: { ...(init.headers as Record<string, string>) },
      body: typeof init.body === "string" ? JSON.parse(init.body) : init.body,
    };
    sent.push(request);
    const given = await answer(request);
    if (given === "no connection") throw new TypeError("Failed to fetch");
    const { status = 200, body, headers } = given;
    const text = typeof body === "string" ? body : JSON.stringify(body);
    return new Response(status === 204 || body === undefined ? null : text, { status, headers });
  });
  return { sent, network };
}
