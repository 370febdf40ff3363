/*
 * Steers a running server through its control routes and checks what ordinary clients then notice.
 * One server is shared and reset before each test, so that changes don't carry over. The usual
 * path is to set something up under /_control, send ordinary requests, and then compare the
 * answers, the log or the hub's events. One test uses the log class without a server, and the last
 * one starts a second server with the control routes turned off.
 */
import { get } from "node:http";
import { HubConnectionBuilder, LogLevel } from "@microsoft/signalr";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import type { LogEntry } from "../contracts";
import { type TestServer, startTestServer } from "../testClient";
import { MemoryLog } from "./requestLog";

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
beforeEach(() => server.reset());
afterAll(() => server.close());

const next = (rule: unknown) => server.send("POST /_control/next", { body: rule });
const patch = (record: string, body: unknown) =>
  server.send(`PATCH /_control/records/${record}`, { body });

test("a rule changes the next matching request only, and leaves the state alone", async () => {
  // Case doesn't matter in the method or the path. A rule counts once unless `times` says
  // otherwise.
  await next({
    method: "post",
    path: "/API/playlist",
    status: 503,
    body: { broken: true },
    headers: { "Retry-After": "7" },
  });
  const create = () =>
    server.send("POST /api/Playlist", { as: "anna", body: { name: "New", labels: [] } });
  // Neither this request nor the GET uses up the rule, since their methods differ from its own.
  await server.send("OPTIONS /api/Playlist");
  expect((await server.send("GET /api/Playlist", { as: "anna" })).status).toBe(200);
  const refused = await create();
  expect([refused.status, refused.json, refused.headers.get("Retry-After")]).toEqual([
    503,
    { broken: true },
    "7",
  ]);
  // Still two playlists, so the refused request never reached its handler. The next one does, as
  // the rule is spent.
  expect((await server.send("GET /api/Playlist", { as: "anna" })).json).toHaveLength(2);
  expect((await create()).status).toBe(200);
});

test("rules can drop and delay requests, and match the beginning of a path", async () => {
  // Both rules fit /api/icon/app, and the one added first wins. It is used up after two requests,
  // so the third one meets the delay.
  await next({ path: "/api/icon*", times: 2, drop: true });
  await next({ path: "/api/icon/app", delayMs: 150 });
  const icons = () => server.send("GET /api/icon/app");
  await expect(icons()).rejects.toThrow("fetch failed");
  await expect(icons()).rejects.toThrow("fetch failed");
  const before = Date.now();
  expect((await icons()).json).toHaveLength(6);
  // Slightly less than 150, because timers and the clock may differ by a few milliseconds.
  expect(Date.now() - before).toBeGreaterThanOrEqual(145);
});

test("an answer can get lost after the request took effect", async () => {
  await next({ method: "POST", path: "/api/Playlist", loseAnswer: true });
  const create = () =>
    server.send("POST /api/Playlist", { as: "anna", body: { name: "New", labels: [] } });
  await expect(create()).rejects.toThrow("fetch failed");
  // Three rather than two: the playlist was made although the client only saw a broken connection.
  expect((await server.send("GET /api/Playlist", { as: "anna" })).json).toHaveLength(3);
  const log = (await server.send("GET /_control/log")).json as LogEntry[];
  // The head of the response is written before the connection breaks, which is how the log gets a
  // status.
  expect(log.find(({ request }) => request?.path === "/api/Playlist")?.request?.status).toBe(200);
});

test("the log drops its oldest entries when it grows too large", () => {
  const log = new MemoryLog(true);
  const message = "x".repeat(1024 * 1024);
  for (let n = 0; n < 70; n++)
    log.add({ hub: { name: "h", connectionId: "c", direction: "in", message } });
  // Of 70 messages with 1 MiB each, 63 are left. The last one still has number 70, so dropping
  // entries doesn't renumber the others.
  const kept = JSON.parse(log.after(0)) as LogEntry[];
  expect([kept.length, kept.at(-1)?.n]).toEqual([63, 70]);
});

test("the log shows requests as they were received, in order", async () => {
  await server.send("POST /api/Feedback?a=b%20c", { body: { label: "BUG", message: "It broke" } });
  // Leaves no entry in the log, and neither do the control requests, as the numbers 1 and 2 below
  // show.
  await server.send("OPTIONS /api/Feedback");
  await server.send("GET /api/icon/app", { headers: { ukey: "wrong" } });
  const log = (await server.send("GET /_control/log")).json as LogEntry[];
  expect(log.map(({ n, request }) => [n, request?.method, request?.path, request?.status])).toEqual(
    [
      [1, "POST", "/api/Feedback", 204],
      [2, "GET", "/api/icon/app", 403],
    ],
  );
  expect(log[0]?.request).toMatchObject({
    query: { a: "b c" },
    headers: { "device-key": "device-1" },
    body: { label: "BUG", message: "It broke" },
  });
  // `after` leaves out the entries up to and including that number: of 1 and 2, only 2 remains.
  expect((await server.send("GET /_control/log?after=1")).json).toHaveLength(1);
});

test("records can be changed, made and removed", async () => {
  // Null removes a member. Members that aren't named keep their values, so the last name is still
  // the same below.
  await patch("users/u1", { firstname: "Anne", isHealthcareProfessional: null });
  const info = (await server.send("GET /api/User/info", { as: "anna" })).json;
  expect(info).toMatchObject({ name: "Anne Berg" });
  expect(info).not.toHaveProperty("isHealthcareProfessional");

  // Changing a record that doesn't exist makes it, which is why 900 appears in the list below.
  await patch("phrases/900", {
    variants: { "sv-SE": [{ type: "Neutral", text: "Hej", soundChecksum: "sv900n" }] },
  });
  await server.send("DELETE /_control/records/phrases/101");
  const phrases = (await server.send("GET /api/phrase/app?cultureCode=sv-SE")).json as {
    id: number;
  }[];
  expect(phrases.map((phrase) => phrase.id)).toEqual([102, 103, 109, 201, 202, 301, 900]);

  await patch("appTexts/en-US", { ok: "Fine", helpCenter: null });
  const texts = (await server.send("GET /api/AppText/en-US")).json as {
    name: string;
    text: string;
  }[];
  expect(texts.filter((text) => ["ok", "helpCenter"].includes(text.name))).toEqual([
    { name: "ok", text: "Fine" },
  ]);

  // An entry point without entries is answered with 204, while the other one keeps its content.
  await patch("entryPoints/my_popular_v1", { entries: [] });
  expect((await server.send("GET /api/contententrypoint/app?key=my_popular_v1")).status).toBe(204);
  expect((await server.send("GET /api/contententrypoint/app?key=your_popular_v1")).status).toBe(
    200,
  );
  // Plain objects inherit `__proto__`, so a mere lookup by name would find something there. It has
  // to count as an unknown kind.
  expect([(await patch("nonsense/1", {})).status, (await patch("__proto__/1", {})).status]).toEqual(
    [404, 404],
  );

  await server.reset();
  expect((await server.send("GET /api/User/info", { as: "anna" })).json).toMatchObject({
    name: "Anna Berg",
    isHealthcareProfessional: true,
  });
});

test("tests can refuse hub connections, send events, script answers and drop connections", async () => {
  const token = await server.signIn("anna");
  const client = new HubConnectionBuilder()
    .withUrl(`${server.origin}/hubs/hands-free`, {
      accessTokenFactory: () => token,
      headers: { "Organization-Id": "1" },
    })
    .configureLogging(LogLevel.None)
    .build();
  // A connection starts with this request. The rule holds once, so the second start succeeds.
  await next({ path: "/hubs/hands-free/negotiate", status: 503 });
  await expect(client.start()).rejects.toThrow("503");

  await client.start();
  // Both handlers are set before the events are caused below, since an event without a handler
  // would be lost.
  const closed = new Promise<void>((resolve) => client.onclose(() => resolve()));
  const heard = new Promise((resolve) => client.on("HandsFreeStateChanged", resolve));
  const steer = (action: string, body?: unknown) =>
    server.send(`POST /_control/hubs/hands-free/${action}`, { body });
  await steer("send", { target: "HandsFreeStateChanged", arguments: [{ state: "error" }] });
  expect(await heard).toEqual({ state: "error" });
  // Has to be in place before the client calls, because it scripts the answer to the next call.
  await steer("answer", { target: "StopSession", error: "Busy" });
  await expect(client.invoke("StopSession")).rejects.toThrow("Busy");
  const log = (await server.send("GET /_control/log")).json as LogEntry[];
  expect(log.filter((entry) => entry.hub).map((entry) => entry.hub?.direction)).toContain("in");
  await steer("drop");
  await closed;
  expect((await server.send("POST /_control/hubs/unknown/drop")).status).toBe(404);
});

test("remote flags are merged", async () => {
  await server.send("PATCH /_control/remote-flags", { body: { a: true, b: 2 } });
  // Null takes `a` away, and `b` stays although it isn't named.
  await server.send("PATCH /_control/remote-flags", { body: { a: null } });
  expect((await server.send("GET /_control/remote-flags")).json).toEqual({ b: 2 });
});

test("only programs and pages of this machine can steer the server, and only if it allows that", async () => {
  const from = async (headers: Record<string, string>) =>
    (await server.send("GET /_control/log", { headers })).status;
  // Browsers send the origin "null" for pages without a usable one, such as those in sandboxed
  // frames, so it doesn't count as local.
  expect([
    await from({ Origin: "http://localhost:8081" }),
    await from({ Origin: "https://evil.example" }),
    await from({ Origin: "null" }),
  ]).toEqual([200, 403, 403]);
  // Names of other sites, which can lead to this machine, too.
  const under = (host: string) =>
    new Promise((resolve) =>
      get(`${server.origin}/_control/log`, { headers: { host } }, (answer) => {
        answer.resume();
        resolve(answer.statusCode);
      }),
    );
  // The connection goes to the test server each time; only the name in the Host header differs.
  expect(await Promise.all(["127.0.0.1", "evil.example", "a!b.evil.example"].map(under))).toEqual([
    200, 403, 403,
  ]);
  const ordinary = await startTestServer({ control: false });
  const status = (await ordinary.send("GET /_control/log")).status;
  // Closed before the check, so that a wrong status doesn't leave it running.
  await ordinary.close();
  expect(status).toBe(404);
});
