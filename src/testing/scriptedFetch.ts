import { vi } from "vitest";

export interface SentRequest {
  method: string;
  path: string;
  query: string;
  headers: Record<string, string>;
  body: unknown;
}
/** A body that is a text is sent as it stands. */
export type Answer =
  | { status?: number; body?: unknown; headers?: Record<string, string> }
  | "no connection";

/** For tests: a network whose far end is a script. Gives the list of requests sent, in order. */
export function scriptFetch(answer: (request: SentRequest) => Answer | Promise<Answer>) {
  const sent: SentRequest[] = [];
  const network = { isOnline: true };
  vi.stubGlobal("fetch", async (address: string, init: RequestInit = {}) => {
    if (!network.isOnline) throw new TypeError("Failed to fetch");
    const url = new URL(address);
    // The app looks for a way out by asking its own origin.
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
