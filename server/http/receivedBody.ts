/*
 * Reads a request's body completely, then interprets it as a form, URL-encoded fields or JSON. The
 * result is stored per request, so later handlers and the log can look at it without touching the
 * stream, which can be read only once. The middleware therefore has to run before whatever asks
 * for the body.
 */
import type { IncomingMessage } from "node:http";
import busboy from "busboy";
import type { RequestHandler } from "express";
import { Refusal } from "./refusal";

export interface UploadedFile {
  name: string;
  fileName: string | undefined;
  contentType: string;
  data: Buffer;
}

interface ReceivedBody {
  /** Undefined when nothing was sent; unreadable bodies are kept as text. */
  value: unknown;
  readable: boolean;
  files: UploadedFile[];
}

/** Four minutes of speech in Base64 take ten megabytes. */
const limit = 32 * 1024 * 1024;
/**
 * Weak, so that a body can be freed together with its request.
 */
const received = new WeakMap<IncomingMessage, ReceivedBody>();
/**
 * Shared by all requests without a body, so it must not be modified.
 */
const nothing: ReceivedBody = { value: undefined, readable: true, files: [] };

export const bodyOf = (request: IncomingMessage): ReceivedBody => received.get(request) ?? nothing;

/** Reads every body once, whatever its type, so that the log shows it too. */
export const receiveBody: RequestHandler = async (request, response, next) => {
  // After a refusal the rest of the body may still be arriving, so the connection isn't offered
  // for another request.
  const raw = await readAll(request).catch((error: unknown) => {
    if (error instanceof Refusal) response.set("Connection", "close");
    throw error;
  });
  const body = await understand(raw, request.headers["content-type"] ?? "");
  received.set(request, body);
  request.body = body.value;
  next();
};

function readAll(request: IncomingMessage): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    const chunks: Buffer[] = [];
    let size = 0;
    request.on("data", (chunk: Buffer) => {
      size += chunk.length;
      if (size <= limit) chunks.push(chunk);
      else {
        // Frees what was gathered. Later chunks end up here as well, since the size only grows,
        // and rejecting again has no effect.
        chunks.length = 0;
        reject(new Refusal(413));
      }
    });
    request.on("end", () => resolve(Buffer.concat(chunks)));
    request.on("error", () => reject(new Refusal(400)));
  });
}

async function understand(raw: Buffer, contentType: string): Promise<ReceivedBody> {
  if (raw.length === 0) return nothing;
  if (/^multipart\/form-data/i.test(contentType)) return readForm(raw, contentType);
  const text = raw.toString("utf8");
  if (/^application\/x-www-form-urlencoded/i.test(contentType)) {
    // Of repeated names the last one wins: "a=1&a=2" gives a the value "2".
    return { value: Object.fromEntries(new URLSearchParams(text)), readable: true, files: [] };
  }
  // Tried for all remaining content types, even a missing one.
  try {
    return { value: JSON.parse(text) as unknown, readable: true, files: [] };
  } catch {
    return { value: text, readable: false, files: [] };
  }
}

function readForm(raw: Buffer, contentType: string): Promise<ReceivedBody> {
  return new Promise((resolve) => {
    const fields: [string, string][] = [];
    const files: UploadedFile[] = [];
    // Latin-1 maps each byte to one character, so binary parts survive, where UTF-8 would replace
    // invalid bytes. Whichever outcome comes first settles the promise.
    const broken = () => resolve({ value: raw.toString("latin1"), readable: false, files: [] });
    try {
      const form = busboy({ headers: { "content-type": contentType } });
      form.on("field", (name, value) => fields.push([name, value]));
      form.on("file", (name, stream, info) => {
        const chunks: Buffer[] = [];
        stream.on("data", (chunk: Buffer) => chunks.push(chunk));
        stream.on("error", broken);
        stream.on("end", () =>
          files.push({
            name,
            fileName: info.filename,
            contentType: info.mimeType,
            data: Buffer.concat(chunks),
          }),
        );
      });
      form.on("error", broken);
      form.on("close", () => resolve({ value: Object.fromEntries(fields), readable: true, files }));
      form.end(raw);
    } catch {
      broken();
    }
  });
}
