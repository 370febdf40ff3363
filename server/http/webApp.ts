/*
 * Answers GET and HEAD requests from a folder on disk. The address is mapped to a path inside the
 * folder, the file is loaded or taken from memory, and then a 304, a compressed body or the plain
 * bytes are sent. Addresses without a file get `index.html` if they look like pages. Loaded files
 * are shared by later requests until their modification time changes.
 */
import { createHash } from "node:crypto";
import { readFile, stat } from "node:fs/promises";
import path from "node:path";
import { promisify } from "node:util";
import { brotliCompress, constants, gzip } from "node:zlib";
import type { Request, RequestHandler } from "express";
import { Refusal } from "./refusal";

type Encoding = "br" | "gzip";
interface StoredFile {
  modified: number;
  etag: string;
  plain: Buffer;
  packed: Partial<Record<Encoding, Promise<Buffer>>>;
}

const endings: Record<Encoding, string> = { br: ".br", gzip: ".gz" };
const isText = /^text\/|javascript|json|xml|wasm|font\/ttf|font\/otf/;
/**
 * Matches a name such as `main-0123456789abcdef.js`. It may be cached for a year, so new content
 * needs a new name.
 */
const hashedName = /[-.][\da-f]{16,}\./i;

const pack: Record<Encoding, (bytes: Buffer) => Promise<Buffer>> = {
  br: (bytes) =>
    promisify(brotliCompress)(bytes, {
      params: {
        [constants.BROTLI_PARAM_QUALITY]: 6,
        [constants.BROTLI_PARAM_SIZE_HINT]: bytes.length,
      },
    }),
  gzip: (bytes) => promisify(gzip)(bytes),
};

/** Serves the built web app. Text is compressed once and kept; a `.br` or `.gz` file beside the original is used as it is. */
export function serveWebApp(root: string): RequestHandler {
  const folder = path.resolve(root);
  const files = new Map<string, StoredFile>();

  async function load(file: string): Promise<StoredFile | undefined> {
    const found = await stat(file).catch(() => undefined);
    if (!found?.isFile()) return undefined;
    const known = files.get(file);
    // An equal modification time is the only sign that the copy is current. Otherwise a new entry
    // replaces the old one, and with it the old compressed copies.
    if (known?.modified === found.mtimeMs) return known;
    const plain = await readFile(file);
    const etag = `"${createHash("sha256").update(plain).digest("base64url").slice(0, 22)}"`;
    const stored = { modified: found.mtimeMs, etag, plain, packed: {} };
    files.set(file, stored);
    return stored;
  }

  function packed(file: string, stored: StoredFile, encoding: Encoding): Promise<Buffer> {
    // Keeps the promise, not the bytes, so that simultaneous requests share one compression. A
    // ready file older than the original is ignored, and one that is absent or unreadable leads to
    // compression here.
    return (stored.packed[encoding] ??= stat(file + endings[encoding])
      .then((made) =>
        made.mtimeMs >= stored.modified
          ? readFile(file + endings[encoding])
          : pack[encoding](stored.plain),
      )
      .catch(() => pack[encoding](stored.plain)));
  }

  return async (request, response) => {
    if (request.method !== "GET" && request.method !== "HEAD") throw new Refusal(404);
    const asked = fileFor(folder, request);
    const index = path.join(folder, "index.html");
    const own = asked === folder ? undefined : await load(asked);
    // A missing script isn't answered with the page, which the browser would only report as a syntax error.
    const isPage = !path.extname(asked) || (request.headers.accept ?? "").includes("text/html");
    const file = own ? asked : index;
    // `/settings` gets the index page, while an absent `/main.js` gets a 404 unless the request
    // accepts HTML.
    const stored = own ?? (isPage ? await load(index) : undefined);
    if (!stored) {
      if (!isPage) throw new Refusal(404);
      response
        .status(404)
        .type("text/plain")
        .send(`There is no web app in ${folder} yet. Build it, then reload this page.`);
      return;
    }

    const type = response.type(path.extname(file) || "bin").get("Content-Type") ?? "";
    response.set({
      "Cache-Control": hashedName.test(path.basename(file))
        ? "public, max-age=31536000, immutable"
        : "no-cache",
      ETag: stored.etag,
      "X-Content-Type-Options": "nosniff",
    });
    response.vary("Accept-Encoding");
    // Compares the request with the `ETag` set above, so the headers have to come first.
    if (request.fresh) {
      response.status(304).end();
      return;
    }
    const encoding =
      isText.test(type) && stored.plain.length > 1000
        ? (request.acceptsEncodings("br", "gzip") as Encoding | false)
        : false;
    const body = encoding ? await packed(file, stored, encoding) : stored.plain;
    if (encoding) response.set("Content-Encoding", encoding);
    // A HEAD answer gives the length of the body that it leaves out.
    response
      .set("Content-Length", String(body.length))
      .end(request.method === "HEAD" ? undefined : body);
  };
}

function fileFor(folder: string, request: Request): string {
  let name: string;
  try {
    name = decodeURIComponent(request.path);
  } catch {
    // An invalid address. The app explains it better than a JSON error does.
    return folder;
  }
  const file = path.join(folder, path.normalize(`/${name}`));
  // With the separator, `/srv/app-old` doesn't count as inside `/srv/app`.
  if (name.includes("\0") || (file !== folder && !file.startsWith(folder + path.sep)))
    throw new Refusal(400);
  return file.endsWith(path.sep) ? file.slice(0, -1) : file;
}
