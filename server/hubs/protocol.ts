// Messages of the hub protocol: JSON texts, each ended by one character.

export const recordEnd = "\u001e";

/** An error whose message is sent to the client. */
export class HubError extends Error {}

export interface Invocation {
  type: 1;
  target: string;
  arguments: unknown[];
  invocationId?: string;
  streamIds?: string[];
}
interface StreamItem {
  type: 2;
  invocationId: string;
  item: unknown;
}
interface Completion {
  type: 3;
  invocationId: string;
  result?: unknown;
  error?: string;
}
interface Close {
  type: 7;
  error?: string;
  allowReconnect?: boolean;
}
export type HubMessage = Invocation | StreamItem | Completion | { type: 6 } | Close;
export type Fields = Record<string, unknown>;

export function isRecord(value: unknown): value is Fields {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/** Removes the fields that a test has set to null. */
export const withoutNulls = (fields: Fields): Fields =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== null));

const isText = (value: unknown) => typeof value === "string";
const isTextOrAbsent = (value: unknown) => value === undefined || value === null || isText(value);

/** The message, or undefined if this server ignores its type. */
export function hubMessage(value: unknown): HubMessage | undefined {
  if (!isRecord(value) || typeof value.type !== "number")
    throw new HubError("A message needs a type");
  const { type, target, invocationId, streamIds } = value;
  if (type === 1) {
    const streams = streamIds ?? [];
    const fits =
      isText(target) &&
      Array.isArray(value.arguments) &&
      isTextOrAbsent(invocationId) &&
      Array.isArray(streams) &&
      streams.every(isText);
    if (!fits) throw new HubError("An invocation needs a target and arguments");
  } else if (type === 2 || type === 3) {
    if (!isText(invocationId)) throw new HubError("The message needs an invocationId");
  } else if (type !== 6 && type !== 7) return undefined;
  return value as unknown as HubMessage;
}

const base64 = /^[A-Za-z0-9+/]*={0,2}$/;

/** Decodes Base64, and refuses invalid characters, which Node's own decoder skips. */
export function bytesOf(value: unknown): Buffer {
  if (typeof value !== "string" || value.length % 4 !== 0 || !base64.test(value))
    throw new HubError("Sound must come as Base64 text");
  return Buffer.from(value, "base64");
}
