import { sha256 } from "#/platform/crypto";
import { network } from "#/platform/network";
import { isWebBuild } from "#/platform/target";
import { apiVersion, appVersion, DeviceInfo, getDeviceUniqueId } from "#/services/deviceInfo";
import { DEV, EnvironmentConfig } from "#/services/environment";
import { startHttpMetric } from "#/services/telemetry/httpMetric";
import type { Id } from "#/services/records";

export const Methods = { GET: "GET", POST: "POST", PUT: "PUT", DELETE: "DELETE" } as const;
export type Method = keyof typeof Methods;

export interface BackendRequest {
  method?: Method;
  /** Form data goes out as it is, everything else as JSON. */
  data?: unknown;
  /** One without a value takes away a header that is sent otherwise. */
  additionalHeaders?: Record<string, string | undefined>;
  /** Where the user works, for what only some places may do. Named without a value: nowhere. */
  organizationId?: Id;
  signal?: AbortSignal;
  /** Told when the request goes out: before that its headers are put together. */
  onSent?: () => void;
  /** How long to wait for an answer to begin, when a user is waiting for it. */
  longestWaitMs?: number;
  /** How long an answer may take to arrive once it has begun. */
  longestLoadMs?: number;
  /** In place of the usual one, which on phones hands over whole answers only. */
  fetch?: (address: string, request: RequestInit) => Promise<Response>;
}

const ANSWER_LIMIT_MS = 60_000;
/** A question can be asked again, unlike a change that may have been made. */
const QUESTION_LIMIT_MS = 20_000;
/** 256 kbit/s, as on a poor mobile network: minutes of speech take their time on the way up. */
const SLOWEST_UPLOAD_BYTES_PER_MS = 32;

/** Whether there is a network is asked while a late answer is awaited, so that a failure can be explained at once. */
const LATE_MS = 3000;

/** Phones hand over an answer only when it has arrived, so that there loading it belongs to the waiting. */
const givesWholeAnswers = () => !("body" in Response.prototype);

/** Android never gives up a connection that has died. */
async function fetchInTime(
  address: string,
  request: RequestInit,
  options: BackendRequest,
): Promise<Response> {
  const { longestLoadMs = ANSWER_LIMIT_MS, onSent } = options;
  const usualWaitMs = request.method === Methods.GET ? QUESTION_LIMIT_MS : ANSWER_LIMIT_MS;
  const isWhole = !options.fetch && givesWholeAnswers();
  const { longestWaitMs = (isWhole && options.longestLoadMs) || usualWaitMs } = options;
  const { signal } = request;
  const limit = new AbortController();
  const abort = () => limit.abort(signal?.reason);
  if (signal?.aborted) abort();
  // Stays after the answer has begun: the caller may still give up on its body.
  else signal?.addEventListener("abort", abort, { once: true });
  const endIn = (ms: number) => setTimeout(() => limit.abort(new Error("No answer in time.")), ms);
  const sentBytes = typeof request.body === "string" ? request.body.length : 0;
  const uploadMs = Math.ceil(sentBytes / SLOWEST_UPLOAD_BYTES_PER_MS);
  const timer = endIn(longestWaitMs + uploadMs);
  const lateTimer = setTimeout(() => void network.refresh(), LATE_MS + uploadMs);
  try {
    const answer = (options.fetch ?? fetch)(address, { ...request, signal: limit.signal });
    onSent?.();
    const response = await answer;
    // Browsers hand over an answer that has only begun. One that is whole by then is not harmed.
    endIn(longestLoadMs);
    return response;
  } finally {
    clearTimeout(timer);
    clearTimeout(lateTimer);
  }
}

async function getBackendHeaders(
  address: string,
  token?: string | null,
): Promise<Record<string, string>> {
  const deviceKey = await getDeviceUniqueId();
  const signature = await getApiHeaderHashToken(address);
  const headers: Record<string, string> = {
    "Api-Version": apiVersion,
    "App-Version": appVersion,
    "Device-Key": deviceKey,
    ukey: signature,
  };
  if (token) headers.Authorization = `Bearer ${token}`;
  // Phones know no `cache` for a request, and would keep what patients said on their disk.
  if (!isWebBuild) headers["Cache-Control"] = "no-store";
  return headers;
}

/** A request as it goes out, also for those that something else than this client sends. */
export async function prepareBackendRequest(
  address: string,
  request: BackendRequest,
  token?: string | null,
) {
  const { method = Methods.GET, data, additionalHeaders = {}, organizationId } = request;
  const headers = await getBackendHeaders(address, token);
  if ("organizationId" in request) headers["Organization-Id"] = String(organizationId ?? "");
  for (const [name, value] of Object.entries(additionalHeaders)) {
    if (value === undefined) delete headers[name];
    else headers[name] = value;
  }

  const isForm = data instanceof FormData;
  if (data && !isForm) headers["Content-Type"] = "application/json";
  const body = isForm ? data : data ? JSON.stringify(data) : undefined;
  // A browser that may keep answers lets a second question wait for the answer to the first. It never keeps those to
  // other requests: there this would only make it ask another host each time whether it may send them.
  const cache = method === Methods.GET ? "no-store" : undefined;
  return { method, headers, body, cache } as const;
}

/** Sends a request with the backend's headers. */
export async function sendBackendRequest(
  address: string,
  options: BackendRequest,
  token?: string | null,
): Promise<Response> {
  const prepared = await prepareBackendRequest(address, options, token);
  const request: RequestInit = { ...prepared, signal: options.signal };
  if (EnvironmentConfig.ENV === DEV) return fetchInTime(address, request, options);
  const metric = startHttpMetric(address, prepared.method);
  const response = await fetchInTime(address, request, options);
  metric.stop(response);
  return response;
}

/** What the server sees in its request line, up to the query. */
function pathOf(address: string): string {
  const base = EnvironmentConfig.API_BASE_URL;
  const rest = address.startsWith(base)
    ? address.slice(base.length)
    : address.replace(/^[a-z]+:\/\/[^/?#]*/i, "");
  return rest.split(/[?#]/, 1)[0] ?? "";
}

/** The request signature, sent as `ukey`. */
export function getApiHeaderHashToken(address: string): Promise<string> {
  return sha256(EnvironmentConfig.API_TOKEN + pathOf(address).toLowerCase());
}

export async function isOnline(): Promise<boolean> {
  if (DeviceInfo.isEmulator()) return true;
  const { isConnected, isInternetReachable } = await network.refresh();
  return isConnected === true && isInternetReachable === true;
}
