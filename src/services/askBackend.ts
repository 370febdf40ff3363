import { type AnswerReader, isPage } from "#/services/answerReaders";
import { type ApiRequestOptions, callLmrApi } from "#/services/backendClient";

/**
 * Why there is no value.
 * "unreachable": no response arrived. A change may have been made all the same. "refused": the backend refused the
 * request; `key` is the reason, if it gave one. "broken": the backend was busy or failed, or its response was unusable.
 */
export interface Failure {
  ok: false;
  why: "unreachable" | "refused" | "broken";
  status?: number;
  key?: string;
  /** The response's text, if the backend refused without a key. */
  words?: string;
}
export type Answer<T> = { ok: true; value: T } | Failure;

/** With these statuses a server asks to try again later. */
const NOT_NOW = new Set([408, 425, 429]);
/** Guest networks send these statuses with a web page until the user has signed in to the network. */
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
  /** A refused sign-in may have its reason here. */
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

/** Sends a request and reads the response. Gives the checked value, or the reason why there is none. Never rejects. */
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
