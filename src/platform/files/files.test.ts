/*
 * Runs the file functions against a local HTTP server whose addresses each answer in one way:
 * whole, ignoring the range, with a shifted range, missing, torn or stalled. The tests check both
 * the outcome of a download and what it leaves at the path. `/documents` is removed before each
 * test, so none depends on the files of another.
 */
import { createServer, type Server, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { createHash } from "node:crypto";
import { afterAll, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { files } from ".";

/**
 * The second term shifts the pattern from one block of 256 bytes to the next. Without it the
 * content would repeat every 256 bytes, and data misplaced by that distance would still look
 * right.
 */
const content = Uint8Array.from(
  { length: 2_500_000 },
  (_, index) => (index * 7 + (index >> 8)) % 256,
);
const folder = "/documents/sounds";
const path = `${folder}/abc`;

let server: Server;
let origin: string;
const open = new Set<ServerResponse>();

beforeAll(async () => {
  server = createServer((request, response) => {
    // Lets a fetch that applies the browser's origin rules read the answers.
    response.setHeader("Access-Control-Allow-Origin", "*");
    // `bytes=1048000-` gives 1048000; a request without a range gives 0.
    const from = Number(/bytes=(\d+)-/.exec(request.headers.range ?? "")?.[1] ?? 0);
    switch (request.url) {
      case "/whole":
        if (!request.headers.range) return response.end(content);
        response.writeHead(206, {
          "Content-Range": `bytes ${from}-${content.length - 1}/${content.length}`,
        });
        return response.end(content.subarray(from));
      // Ignores the range and sends the whole file with status 200.
      case "/stubborn":
        return response.end(content);
      case "/shifted":
        // Starts one byte later than asked: a request for `bytes=5-` is answered with `bytes
        // 6-9/10`.
        response.writeHead(206, { "Content-Range": `bytes ${from + 1}-9/10` });
        return response.end("x");
      case "/missing":
        return response.writeHead(404).end("no such sound");
      case "/torn":
        response.writeHead(200, { "Content-Length": content.length });
        // The pause lets the first 1000 bytes arrive before the connection breaks, so the failure
        // comes in the middle of the body.
        response.write(content.subarray(0, 1000), () => setTimeout(() => response.destroy(), 20));
        return undefined;
      default:
        // Sends the first bytes and then stalls.
        open.add(response);
        response.writeHead(200, { "Content-Length": content.length });
        return response.write(content.subarray(0, 1000));
    }
  });
  // Port 0 lets the system pick a free one.
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});

afterAll(() => {
  // The stalled responses never end by themselves, and their connections would keep the server
  // from closing.
  server.closeAllConnections();
  server.close();
});

beforeEach(() => files.remove("/documents"));

const same = (bytes: Uint8Array, expected: Uint8Array) => Buffer.compare(bytes, expected) === 0;

it("downloads a file, reports the progress, and resumes a partial download", async () => {
  const onProgress = vi.fn();
  const result = await files.download(`${origin}/whole`, path, {
    onProgress,
    progressIntervalMs: 0,
  });
  expect(result).toMatchObject({ ok: true, status: 200 });
  expect(onProgress.mock.lastCall).toEqual([
    { bytesWritten: content.length, totalBytes: content.length },
  ]);
  expect(same(await files.read(path), content)).toBe(true);
  expect(await files.sha256(path)).toBe(createHash("sha256").update(content).digest("hex"));

  // 1048000 is no multiple of 128 KiB, so the resumed part begins at an uneven offset. The server
  // sends the other 1452000 bytes.
  await files.write(`${path}.joined`, content.subarray(0, 1_048_000));
  const rest = await files.download(`${origin}/whole`, `${path}.joined`, { resume: true });
  expect(rest.status).toBe(206);
  expect(same(await files.read(`${path}.joined`), content)).toBe(true);
  // A range across several stored pieces.
  expect(
    same(
      await files.read(`${path}.joined`, { start: 1_047_990, end: 2_100_010 }),
      content.slice(1_047_990, 2_100_010),
    ),
  ).toBe(true);
});

it("keeps the existing file when the server has none", async () => {
  await files.write(path, "older");
  // A status outside 200 to 299 is returned as a result and not thrown, and it is returned before
  // the destination is opened.
  expect(await files.download(`${origin}/missing`, path)).toMatchObject({ ok: false, status: 404 });
  expect(await files.readText(path)).toBe("older");
});

// The first two fail after 1000 bytes of the body, when a file has been begun, and the last before
// there is a response. The 80 ms apply to each wait for data, not to the whole transfer.
it.each([
  ["a torn connection", "/torn", {}, "network"],
  ["silence", "/silent", { timeoutMs: 80 }, "timeout"],
  ["a server that isn't there", "http://127.0.0.1:9/", {}, "network"],
])("leaves no file after %s", async (_case, address, options, reason) => {
  const url = address.startsWith("/") ? origin + address : address;
  await expect(files.download(url, path, options)).rejects.toMatchObject({ reason });
  expect(await files.exists(path)).toBe(false);
});

it("can be aborted, and keeps the partial file only if it can be resumed", async () => {
  for (const resume of [false, true]) {
    const controller = new AbortController();
    const running = files.download(`${origin}/silent`, path, {
      signal: controller.signal,
      resume,
      progressIntervalMs: 0,
      // Progress is reported after bytes were handed to the file, so the abort comes when there is
      // something to keep or delete.
      onProgress: () => controller.abort(),
    });
    await expect(running).rejects.toMatchObject({ reason: "aborted" });
    expect(await files.exists(path)).toBe(resume);
  }
  // This is the file of the second round, with `resume`. The browser's shelf gathers 128 KiB
  // before it stores a piece, so there these 1000 bytes exist only because discarding stores what
  // was waiting.
  expect(await files.size(path)).toBe(1000);
  expect(same(await files.read(path), content.subarray(0, 1000))).toBe(true);
});

it("rejects the wrong range of a file, and starts over when the server sends the whole file", async () => {
  await files.write(path, "older");
  // The range is compared before the destination is opened, so the five bytes already held stay
  // untouched.
  await expect(files.download(`${origin}/shifted`, path, { resume: true })).rejects.toMatchObject({
    reason: "wrongRange",
  });
  expect(await files.readText(path)).toBe("older");
  // Status 200 instead of 206 means that nothing held is kept, so the content replaces "older" and
  // isn't appended to it.
  await files.download(`${origin}/stubborn`, path, { resume: true });
  expect(same(await files.read(path), content)).toBe(true);
});

it("moves and removes folders with their content, but not the folders beside them", async () => {
  await files.write(`${folder}/en/one`, "1");
  // `en-GB` begins with `en`, so a plain comparison of prefixes would move it along.
  await files.write(`${folder}/en-GB/two`, "2");
  // The target already has content, which must be replaced and not merged with the moved folder.
  await files.write("/documents/new/old", "gone");
  await files.move(`${folder}/en`, "/documents/new");
  expect(await files.readText("/documents/new/one")).toBe("1");
  expect(await files.exists("/documents/new/old")).toBe(false);
  expect((await files.list(folder)).map(({ name, isFolder }) => [name, isFolder])).toEqual([
    ["en-GB", true],
  ]);
  await files.remove("/documents/new");
  expect((await files.list("/documents")).map(({ name }) => name)).toEqual(["sounds"]);
});

// Covers a path without a leading slash, dot segments and an empty segment. `remove` is tested
// too, because a wrong path there could delete something else.
it.each(["relative", "/documents/../secret", "/documents//x", "/a/."])(
  "refuses the path %s",
  async (wrong) => {
    await expect(files.write(wrong, "x")).rejects.toThrow("Not a full path");
    await expect(files.remove(wrong)).rejects.toThrow("Not a full path");
  },
);
