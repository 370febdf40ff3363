/*
 * Wraps an Express request and gives endpoints checked access to its path, query, headers and
 * body. The readers of the body build on each other: `text` and its like use `fields`, which uses
 * `body`. An unreadable body, or one that isn't an object, is therefore refused with 400 before a
 * field is looked at.
 */
import type { Request, Response } from "express";
import { originOf } from "../http/origin";
import { type UploadedFile, bodyOf } from "../http/receivedBody";
import { Refusal } from "../http/refusal";

type Fields = Record<string, unknown>;

/** A request to an endpoint. Reads its values, and refuses invalid ones. */
export class Call {
  constructor(
    readonly request: Request,
    readonly response: Response,
  ) {}

  get origin(): string {
    return originOf(this.request);
  }

  get deviceKey(): string {
    return this.request.get("Device-Key") ?? "";
  }

  get accessToken(): string | undefined {
    // A missing header or another scheme gives `undefined`, not a refusal, so open endpoints can
    // use this too.
    return /^Bearer (.+)$/i.exec(this.request.get("Authorization") ?? "")?.[1];
  }

  get files(): UploadedFile[] {
    return bodyOf(this.request).files;
  }

  path(name: string): string {
    return String(this.request.params[name] ?? "");
  }

  /** A record's number in the path. Anything else is answered with 404. */
  id(name: string): number {
    const text = this.path(name);
    // Numbers of up to 15 digits are exact. From 16 digits on, two different ids could become the
    // same number.
    if (!/^\d{1,15}$/.test(text)) throw new Refusal(404);
    return Number(text);
  }

  query(name: string): string | undefined {
    const value = this.request.query[name];
    const first: unknown = Array.isArray(value) ? value[0] : value;
    return typeof first === "string" ? first : undefined;
  }

  /** A list of keys. Each key is encoded by itself, the commas between them aren't. */
  queryKeys(name: string): string[] | undefined {
    // Uses the address as it was sent, because `request.query` is already decoded and an encoded
    // comma would split a key. `keys=a%2Cb,c` gives `a,b` and `c`. Without the parameter the
    // result is `undefined`, with an empty one it is an empty list.
    const query = this.request.originalUrl.split("?")[1] ?? "";
    const pair = query.split("&").find((entry) => entry.startsWith(`${name}=`));
    try {
      return pair
        ?.slice(name.length + 1)
        .split(",")
        .map(decodeURIComponent)
        .filter(Boolean);
    } catch {
      // Reached if a key has a broken percent encoding, such as `%zz`.
      throw new Refusal(400);
    }
  }

  get body(): unknown {
    if (!bodyOf(this.request).readable) throw new Refusal(400);
    return this.request.body as unknown;
  }

  get fields(): Fields {
    const { body } = this;
    if (typeof body !== "object" || body === null || Array.isArray(body)) throw new Refusal(400);
    return body as Fields;
  }

  /** A text of the body; blank ones are refused unless `allowBlank`. */
  text(name: string, allowBlank = false): string {
    const value = this.fields[name];
    if (typeof value !== "string" || (!allowBlank && value.trim() === "")) throw new Refusal(400);
    return value;
  }

  optionalText(name: string): string | undefined {
    const value = this.fields[name];
    // `null` counts as missing, but a blank text is returned as it is. Other types are refused by
    // `text`.
    return value === undefined || value === null ? undefined : this.text(name, true);
  }

  optionalNumber(name: string): number | undefined {
    const value = this.fields[name];
    if (value === undefined || value === null) return undefined;
    // Also refuses numbers that were sent as text: `"5"` isn't converted.
    if (!Number.isSafeInteger(value)) throw new Refusal(400);
    return value as number;
  }

  numbers(name: string): number[] {
    const value = this.fields[name];
    if (!Array.isArray(value) || !value.every(Number.isSafeInteger)) throw new Refusal(400);
    return value as number[];
  }

  oneOf<Choice extends string>(name: string, choices: readonly Choice[]): Choice {
    const value = choices.find((choice) => choice === this.fields[name]);
    if (value === undefined) throw new Refusal(400);
    return value;
  }

  sendText(text: string, status = 200): void {
    this.response.status(status).type("text/plain").send(text);
  }
}
