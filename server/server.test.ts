/*
 * Checks the running server from outside, over real connections to one instance that all tests
 * share. Before the tests, a small web app is written to a temporary folder and the server is
 * started on it; afterwards the server is closed before the folder is deleted. Most requests go
 * through fetch or the test client, but paths that fetch would normalize are sent with a plain
 * HTTP request, and a malformed request is written straight to a socket.
 */
import { mkdtemp, mkdir, rm, writeFile } from "node:fs/promises";
import { request } from "node:http";
import { connect } from "node:net";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { signatureOf } from "./http/signature";
import { defaultOptions, startServer } from "./server";
import { type TestServer, startTestServer } from "./testClient";

let server: TestServer;
let folder: string;
/**
 * Repetitive text of 3515 bytes, so that it compresses to less than the 200 bytes expected below.
 */
const script = `console.log("${"lumaro ".repeat(500)}")`;
const hashed = "/_expo/static/js/web/index-0123456789abcdef0123456789abcdef.js";

beforeAll(async () => {
  folder = await mkdtemp(path.join(tmpdir(), "web-"));
  await mkdir(path.join(folder, "app", path.dirname(hashed)), { recursive: true });
  await writeFile(path.join(folder, "app/index.html"), "<title>The app</title>");
  await writeFile(path.join(folder, "app", hashed), script);
  // Lies beside the web root "app", not in it, so a path that climbs out of the root would find a
  // real file.
  await writeFile(path.join(folder, "secret.txt"), "secret");
  server = await startTestServer({ webRoot: path.join(folder, "app") });
});
afterAll(async () => {
  await server.close();
  await rm(folder, { recursive: true });
});

/** Sends a path unchanged, unlike `fetch`. */
const raw = (address: string, headers: Record<string, string> = {}, body?: Buffer) =>
  new Promise<{ status?: number; text: string }>((resolve, reject) => {
    const sent = request(
      { port: server.port, path: address, method: body ? "POST" : "GET", headers },
      (response) => {
        const chunks: Buffer[] = [];
        response.on("data", (chunk: Buffer) => chunks.push(chunk));
        response.on("end", () =>
          resolve({ status: response.statusCode, text: Buffer.concat(chunks).toString() }),
        );
      },
    );
    sent.on("error", reject);
    sent.end(body);
  });

// The signatures are written out instead of computed with signatureOf, so a change in how they are
// made fails here.
test.each([
  [
    "/api/Language/list/en-US?applicationName=app",
    "031ec6427ee4d212a6c62ef17d02ac4679c87d389063f7259646d3eb4fdc3bda",
  ],
  ["/api/account/refresh", "0c640de7e3990e6f51a16a4323a70d5a8a672b11d9fa75cca8e3b994a244c765"],
  [
    "/api/search?s=x&lang=en-US",
    "4001e08ed328a4ea516dbf27bffba01bee8d89903224edffc39b500bf6fbd719",
  ],
])("the signature of %s is correct and required", async (address, ukey) => {
  // Only 403 is about the signature. Whatever else the endpoint answers to a GET doesn't matter
  // here.
  expect((await raw(address, { ukey })).status).not.toBe(403);
  expect((await raw(address)).status).toBe(403);
  // The comparison is case-sensitive: the same digits in upper case are refused.
  expect((await raw(address, { ukey: ukey.toUpperCase() })).status).toBe(403);
});

test("pages of other origins can read all responses, including errors", async () => {
  const Origin = "http://localhost:8081";
  for (const [asked, status] of [
    ["OPTIONS /hubs/hands-free", 204],
    ["OPTIONS /files/x", 204],
    ["GET /api/unknown", 404],
    ["GET /api/User/info", 401],
  ] as const) {
    const answer = await server.send(asked, { headers: { Origin } });
    // Browsers don't accept "*" for requests with credentials, so the origin itself has to be
    // returned. Vary then keeps a cache from giving one origin's answer to another.
    const given = ["Allow-Origin", "Allow-Credentials"].map((name) =>
      answer.headers.get(`Access-Control-${name}`),
    );
    expect([asked, answer.status, ...given, answer.headers.get("Vary")]).toEqual([
      asked,
      status,
      Origin,
      "true",
      "Origin",
    ]);
  }
});

test("invalid requests are answered with an error, and the server keeps running", async () => {
  // A valid signature takes the request past that check, so the status shows how the later steps
  // deal with the bad content.
  const signed = (address: string) => ({
    ukey: signatureOf(defaultOptions.apiToken, address),
    "Content-Type": "application/json",
  });
  const login = "/api/Account/Login";
  const statuses = [
    await raw(login, signed(login), Buffer.from('{"username":')),
    await raw(login, signed(login), Buffer.from("[1]")),
    await raw(login, signed(login), Buffer.from('{"username":{},"password":[]}')),
    await raw("/api/Feedback", signed("/api/Feedback"), Buffer.alloc(33 * 1024 * 1024)),
    await raw(
      "/api/language-detection/audio",
      { ...signed("/api/language-detection/audio"), "Content-Type": "multipart/form-data" },
      Buffer.from("x"),
    ),
    await raw("/api/AppText/%zz", signed("/api/AppText/%zz")),
    await raw("/%zz"),
    await raw("/files/images/%E0%A4%A.svg"),
    await raw("/..%2fsecret.txt", { Accept: "text/plain" }),
    await raw("/../secret.txt"),
    await raw("/%00"),
  ].map((answer) => answer.status);
  // In the order sent: three unusable login bodies give 400, 33 MiB gives 413, and the form upload
  // gives 401. A malformed escape is 400 below /api and /files, but "/%zz" still gets the page of
  // the app. Both paths to secret.txt give 404, and the null character gives 400.
  expect(statuses).toEqual([400, 400, 400, 413, 401, 400, 200, 400, 404, 404, 400]);

  // An HTTP client can't send a line that isn't HTTP, hence the bare socket. The test then asks
  // for an icon to see that the server still answers.
  const answered = await new Promise<string>((resolve) => {
    const socket = connect(server.port, "127.0.0.1", () => socket.write("NONSENSE\r\n\r\n"));
    socket.on("data", (data) => resolve(String(data)));
  });
  expect(answered).toMatch(/^HTTP\/1.1 400/);
  expect((await server.send("GET /api/icon/app")).status).toBe(200);
});

test("the web app is served compressed, with lasting hashed files and a page for every address", async () => {
  const get = (address: string, headers = {}) => fetch(server.origin + address, { headers });
  const built = await get(hashed, { "Accept-Encoding": "br" });
  expect([built.headers.get("Content-Encoding"), built.headers.get("Cache-Control")]).toEqual([
    "br",
    "public, max-age=31536000, immutable",
  ]);
  // The header gives the compressed size, while text() below returns the decompressed script.
  expect(Number(built.headers.get("Content-Length"))).toBeLessThan(200);
  expect(await built.text()).toBe(script);

  // No file has this address, so index.html answers it. With "no-cache" a browser has to ask again
  // before reusing the page, and the ETag lets the server reply 304 without sending it.
  const page = await get("/library/12?x=1");
  expect([await page.text(), page.headers.get("Cache-Control")]).toEqual([
    "<title>The app</title>",
    "no-cache",
  ]);
  expect((await raw("/", { "If-None-Match": page.headers.get("ETag") ?? "" })).status).toBe(304);
  // A missing script must not be answered with the HTML page, which the browser would try to run.
  expect((await get("/_expo/static/js/web/old.js")).status).toBe(404);
});

test("sounds can be requested in parts", async () => {
  const part = async (Range: string) => {
    const answer = await fetch(`${server.origin}/files/sounds/en101n.wav`, { headers: { Range } });
    return [answer.status, (await answer.text()).slice(0, 4)];
  };
  // Bytes 8 to 11 of a WAV file hold the format name "WAVE". The second range begins after the end
  // of the file, so nothing can be sent.
  expect([await part("bytes=8-11"), await part("bytes=99999999-")]).toEqual([
    [206, "WAVE"],
    [416, ""],
  ]);
});

test("a taken port is an error, on either loopback address", async () => {
  // The failed start must leave the first server untouched, so both of its addresses are asked
  // afterwards.
  await expect(startServer({ port: server.port })).rejects.toMatchObject({ code: "EADDRINUSE" });
  expect((await fetch(`http://127.0.0.1:${server.port}/pages/faq`)).status).toBe(200);
  expect((await fetch(`http://[::1]:${server.port}/pages/faq`)).status).toBe(200);
});
