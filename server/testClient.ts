import { signatureOf } from "./http/signature";
import { defaultOptions, startServer } from "./server";
import type { ServerOptions } from "./ServerOptions";

interface Answer {
  status: number;
  headers: Headers;
  text: string;
  json: unknown;
}

interface Sent {
  as?: string;
  token?: string;
  body?: unknown;
  headers?: Record<string, string>;
}

/** Starts a server, and sends requests to it like the app. */
export async function startTestServer(options: ServerOptions = {}) {
  const server = await startServer({ port: 0, control: true, webRoot: "/nowhere", ...options });
  const origin = `http://localhost:${server.port}`;
  const tokens = new Map<string, string>();

  /** `request` is a method and a path with its query. */
  async function send(request: string, { as, token, body, headers }: Sent = {}): Promise<Answer> {
    const [method = "GET", address = "/"] = request.split(" ");
    const bearer = token ?? (as && (await signIn(as)));
    const response = await fetch(origin + address, {
      method,
      headers: {
        ukey: signatureOf(defaultOptions.apiToken, address),
        "Device-Key": "device-1",
        ...(bearer && { Authorization: `Bearer ${bearer}` }),
        ...(body !== undefined && { "Content-Type": "application/json" }),
        ...headers,
      },
      body: body === undefined ? undefined : JSON.stringify(body),
    });
    const text = await response.text();
    const isJson = response.headers.get("Content-Type")?.includes("json");
    return {
      status: response.status,
      headers: response.headers,
      text,
      json: isJson ? JSON.parse(text) : undefined,
    };
  }

  /** The access token of a sample user, by the part of the sign-in name before the "@". */
  async function signIn(name: string): Promise<string> {
    const known = tokens.get(name);
    if (known) return known;
    const username = names[name] ?? name;
    const { json } = await send("POST /api/Account/Login", {
      body: { username, password: "test1234" },
    });
    const { token } = json as { token?: string };
    if (!token) throw new Error(`${username} could not sign in`);
    tokens.set(name, token);
    return token;
  }

  async function reset(): Promise<void> {
    tokens.clear();
    await send("POST /_control/reset");
  }

  const codeOf = async (email: string): Promise<string> => {
    const { json } = await send(`GET /_control/codes?email=${encodeURIComponent(email)}`);
    return (json as { code: string }[])[0]?.code ?? "";
  };

  return { origin, port: server.port, send, signIn, reset, codeOf, close: server.close };
}

export type TestServer = Awaited<ReturnType<typeof startTestServer>>;

const names: Record<string, string> = {
  anna: "anna@clinic.example",
  bo: "bo@clinic.example",
  cleo: "cleo@clinic.example",
  max: "max@east.example",
  lea: "lea@west.example",
  tom: "tom@west.example",
  uma: "uma@lmr.example",
  gil: "gil@lmr.example",
  ward: "North Ward",
  ivy: "ivy@mail.example",
  ike: "ike@mail.example",
  olga: "olga@mail.example",
  ulf: "ulf@mail.example",
  nils: "nils@mail.example",
};
