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
  /** Form data is sent unchanged, everything else as JSON. */
  data?: unknown;
  /** An undefined value removes a default header. */
  additionalHeaders?: Record<string, string | undefined>;
  /** For requests that need a right of the user's organization. `undefined` is sent as well: no organization. */
  organizationId?: Id;
  signal?: AbortSignal;
  /** Called when the request is sent, after its headers were prepared. */
  onSent?: () => void;
  /** How long to wait for the response to begin. */
  longestWaitMs?: number;
  /** How long the response may take to arrive once it has begun. */
  longestLoadMs?: number;
  /** Replaces the global `fetch`, which can't stream responses on phones. */
  fetch?: (address: string, request: RequestInit) => Promise<Response>;
}

const ANSWER_LIMIT_MS = 60_000;
/** Shorter, since a GET request can safely be repeated. */
const QUESTION_LIMIT_MS = 20_000;
/** 256 kbit/s, as on a poor mobile network. Uploads get more time accordingly. */
const SLOWEST_UPLOAD_BYTES_PER_MS = 32;

/** After this time the network is checked, so that a failure can be explained at once. */
const LATE_MS = 3000;

/** On phones `fetch` resolves when the whole response has arrived, so the time to load it counts as waiting. */
const givesWholeAnswers = () => !("body" in Response.prototype);

/** Aborts requests that take too long. Android would wait for ever on a dead connection. */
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
  // The listener stays while the body arrives, which the caller can abort as well.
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
    // In browsers the body is still arriving. If it is complete, aborting does nothing.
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
  // Phones ignore the `cache` option. Without this header they would store patients' words on the disk.
  if (!isWebBuild) headers["Cache-Control"] = "no-store";
  return headers;
}

/** Prepares a request with the backend's headers, also for native code that sends it itself. */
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
  // Without "no-store", browsers send equal GET requests one after the other. Other requests are never cached, and with
  // "no-store" the browser would repeat the preflight request for each of them if the backend is on another host.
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

/** The path as the server receives it, without the query. */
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
