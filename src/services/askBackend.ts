import { type AnswerReader, isPage } from "#/services/answerReaders";
import { type ApiRequestOptions, callLmrApi } from "#/services/backendClient";

/**
 * Why there is no value.
 * "unreachable": no answer came back; a change may have been made all the same. "refused": the backend
 * understood and said no, for the reason in `key` where it names one. "broken": it couldn't answer now
 * (busy, failing), or what came was unusable.
 */
export interface Failure {
  ok: false;
  why: "unreachable" | "refused" | "broken";
  status?: number;
  key?: string;
  /** What it said, where that is no record but plain words. */
  words?: string;
}
export type Answer<T> = { ok: true; value: T } | Failure;

/** Statuses by which a server puts a request off instead of deciding on it. */
const NOT_NOW = new Set([408, 425, 429]);

async function readFailure(response: Response): Promise<Failure> {
  const { status } = response;
  const isDecided = status >= 400 && status < 500 && !NOT_NOW.has(status) && !isPage(response);
  const body = textOrRecord(await response.text().catch(() => ""));
  const key = (body as { errorFeedbackKey?: unknown } | null)?.errorFeedbackKey;
  return {
    ok: false,
    why: isDecided ? "refused" : "broken",
    status,
    ...(typeof key === "string" && { key }),
    ...(isDecided && typeof body === "string" && body && { words: body }),
  };
}

function textOrRecord(body: string): unknown {
  try {
    return JSON.parse(body);
  } catch {
    return body;
  }
}

/** Asks the backend and gives the checked value, or why there is none. Never throws. */
export async function askBackend<T>(
  address: string,
  read: AnswerReader<T>,
  options?: ApiRequestOptions,
): Promise<Answer<T>> {
  let response: Response;
  try {
    response = await callLmrApi(address, options);
  } catch {
    return { ok: false, why: "unreachable" };
  }
  if (!response.ok) return readFailure(response);
  try {
    if (isPage(response)) throw new TypeError("The answer is a page");
    return { ok: true, value: await read(response) };
  } catch {
    return { ok: false, why: "broken", status: response.status };
  }
}
