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
  /** What it said, as it came, where it names no key. */
  words?: string;
}
export type Answer<T> = { ok: true; value: T } | Failure;

/** Statuses by which a server puts a request off instead of deciding on it. */
const NOT_NOW = new Set([408, 425, 429]);
/** Guest networks answer with a web page and one of these until the user signs in to them. */
const GUEST_REFUSALS = new Set([403, 407, 451]);

async function readFailure(response: Response): Promise<Failure> {
  const { status } = response;
  const body = await response.text().catch(() => "");
  const isAboutRequest = status >= 400 && status < 500 && !NOT_NOW.has(status);
  const isDecided = isAboutRequest && !(isPage(body) && GUEST_REFUSALS.has(status));
  const key = findKey(body);
  return {
    ok: false,
    why: isDecided ? "refused" : "broken",
    status,
    ...(key !== undefined && { key }),
    ...(isDecided && key === undefined && body && { words: body }),
  };
}

interface Refusal {
  errorFeedbackKey?: unknown;
  /** Where a refused sign-in may say why. */
  authResult?: Refusal | null;
}

function findKey(body: string): string | undefined {
  try {
    const refusal = JSON.parse(body) as Refusal | null;
    const key = refusal?.authResult?.errorFeedbackKey ?? refusal?.errorFeedbackKey;
    return typeof key === "string" ? key : undefined;
  } catch {
    return undefined;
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
    return { ok: true, value: await read(response) };
  } catch {
    return { ok: false, why: "broken", status: response.status };
  }
}
