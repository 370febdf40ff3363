import { network } from "#/platform/network";
import { wait } from "#/platform/scheduling/wait";
import { createLatestOnly } from "#/state/latestOnly";
import { signOut } from "#/state/signOut";
import { getStore } from "#/state/storeHandle";
import { isPage, readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { Methods, sendBackendRequest } from "#/services/backendRequest";
import { readTokens } from "#/services/readTokens";
import {
  getAuthTokenFromStorage,
  getStoredTokenData,
  isStillStored,
  removeTokenData,
  requireTokenData,
  storeRenewedTokens,
  storeTokens,
  type SessionTokens,
  type StoredTokenData,
} from "#/services/tokenStorage";
import type { AppTextKey } from "#/texts/AppTextKey";

export {
  findRefreshToken,
  getAuthTokenFromStorage,
  getStoredTokenData,
  isStoredHere,
  REFRESH_TOKEN,
  ROLES,
  TOKEN,
  TOKEN_EXPIRY_DATE,
} from "#/services/tokenStorage";

const VALIDITY_MARGIN_MS = 15_000;
const REFRESH_COOLDOWN_MS = 5000;
const MAX_TRIES = 3;
/** For all tries together, since all requests wait for the renewal. */
const LONGEST_RENEWAL_MS = 8000;

/** Cancelled at each sign-in and sign-out, so that a late renewal can't change the next session. */
const renewals = createLatestOnly();

/** Provides the access token, and renews it when it is about to expire. Concurrent requests share a renewal. */
export const AuthTokenHandler = {
  refreshPromise: null as Promise<boolean> | null,
  lastRefreshFailedAt: null as number | null,
  REFRESH_COOLDOWN_MS,

  async getToken(): Promise<string | null> {
    const stored = await requireTokenData();
    if (!stored.token || !stored.refreshToken) return null;
    if (AuthTokenHandler.isStoredTokenValid(stored)) return stored.token;
    const sinceFailure = Date.now() - (AuthTokenHandler.lastRefreshFailedAt ?? -Infinity);
    // Below 0 if the clock was set back, which must not lengthen the pause.
    if (sinceFailure >= 0 && sinceFailure < REFRESH_COOLDOWN_MS) return null;
    const isRefreshed = await (AuthTokenHandler.refreshPromise ?? startRefresh(rememberOutcome));
    return isRefreshed ? getAuthTokenFromStorage() : null;
  },

  /** Renews the tokens, or waits for the running renewal. */
  refreshToken(): Promise<boolean> {
    return AuthTokenHandler.refreshPromise ?? startRefresh();
  },

  async hasValidToken(): Promise<boolean> {
    return AuthTokenHandler.isStoredTokenValid(await getStoredTokenData());
  },

  isStoredTokenValid({ token, refreshToken, tokenExpiryDate }: StoredTokenData): boolean {
    if (!token || !refreshToken || !tokenExpiryDate) return false;
    return Date.parse(tokenExpiryDate) - VALIDITY_MARGIN_MS > Date.now();
  },
};

function rememberOutcome(isRefreshed: boolean): void {
  AuthTokenHandler.lastRefreshFailedAt = isRefreshed ? null : Date.now();
}

function startRefresh(onSettled?: (isRefreshed: boolean) => void): Promise<boolean> {
  const refresh = RefreshTokenHandler.attemptTokenRefresh()
    .catch(() => false)
    .then((isRefreshed) => {
      // After a sign-out or sign-in this may be another session's renewal.
      if (AuthTokenHandler.refreshPromise === refresh) {
        onSettled?.(isRefreshed);
        AuthTokenHandler.refreshPromise = null;
      }
      return isRefreshed;
    });
  AuthTokenHandler.refreshPromise = refresh;
  return refresh;
}

/** "ended": the user has signed out since, here or in another tab. */
type Outcome = "renewed" | "refused" | "failed" | "ended";

/** A web page may come from the backend or from a guest network. A second request tells which. */
async function isFromBackend(refusal: Response, signal: AbortSignal): Promise<boolean> {
  if (!isPage(await refusal.text())) return true;
  const other = await sendBackendRequest(ApiEndpoints.getPublicPackage(), { signal });
  return other.ok && !isPage(await other.text());
}

async function renewOnce(isCurrent: () => boolean, signal: AbortSignal): Promise<Outcome> {
  try {
    const { token, refreshToken } = await requireTokenData();
    if (!refreshToken) return "ended";
    const response = await sendBackendRequest(ApiEndpoints.refresh(), {
      method: Methods.POST,
      data: { token, refreshToken },
      signal,
    });
    if (response.status === 401 && (await isFromBackend(response, signal)))
      return (await isStillStored(refreshToken)) ? "refused" : "ended";
    if (!response.ok) throw new Error(`The refresh was answered with status ${response.status}.`);
    const renewed = await readRecord(readTokens)(response);
    return (await storeRenewedTokens(renewed, refreshToken, isCurrent)) ? "renewed" : "ended";
  } catch {
    return "failed";
  }
}

const RefreshTokenHandler = {
  /** Only ends the session if the backend refuses the refresh token. All other failures leave it as it is. */
  async attemptTokenRefresh(): Promise<boolean> {
    const isCurrent = renewals.begin();
    const limit = new AbortController();
    const timer = setTimeout(() => limit.abort(), LONGEST_RENEWAL_MS);
    try {
      for (let tries = 0; tries < MAX_TRIES && !limit.signal.aborted; tries += 1) {
        const outcome = await renewOnce(isCurrent, limit.signal);
        if (!isCurrent() || outcome === "ended") return false;
        if (outcome === "renewed") return true;
        if (outcome === "refused") return RefreshTokenHandler.handleUnauthorizedRefresh();
        await RefreshTokenHandler.handleRetryDelay();
        if (!isCurrent()) return false;
      }
      return false;
    } finally {
      clearTimeout(timer);
    }
  },

  handleUnauthorizedRefresh(): false {
    const reason: AppTextKey = "verifyLoginError";
    getStore().dispatch(signOut(reason));
    return false;
  },

  // Uses the last known network state, since checking it can take seconds.
  handleRetryDelay: () => wait(network.current().isInternetReachable === false ? 500 : 100),
};

/** Counts sign-ins and sign-outs. */
let session = 0;

/** Returns a function that tells whether the session is still the same, to check late responses. */
export function watchSession(): () => boolean {
  const begun = session;
  return () => session === begun;
}

/**
 * Sends a request with the session's token. After a 401 it renews the token and repeats the request once, since the
 * token may have expired: a slow device clock notices that too late. If this function returns a 401, the backend has
 * refused the request itself.
 */
export async function sendWithToken(
  send: (token: string | null) => Promise<Response>,
): Promise<Response> {
  const isSameSession = watchSession();
  const token = await AuthTokenHandler.getToken();
  const response = await send(token);
  if (response.status !== 401) return response;
  const stored = await requireTokenData();
  if (!isSameSession() || !stored.token || !stored.refreshToken) return response;
  // Without a token, a renewal has just failed. If the stored one differs, another request or tab has renewed it.
  const isRenewed =
    token !== null && (stored.token !== token || (await AuthTokenHandler.refreshToken()));
  const renewed = isRenewed ? await getAuthTokenFromStorage() : null;
  if (!isSameSession()) return response;
  if (!renewed) throw new Error("The session couldn't be renewed now.");
  return send(renewed);
}

/** Renews the token first and sends the request once, so that a 401 can only be about the request itself. */
export async function sendWithNewToken(
  send: (token: string | null) => Promise<Response>,
): Promise<Response> {
  const isSameSession = watchSession();
  const token = (await AuthTokenHandler.refreshToken()) ? await getAuthTokenFromStorage() : null;
  if (!token || !isSameSession()) throw new Error("The session couldn't be renewed now.");
  return send(token);
}

function forgetRenewals(): void {
  session += 1;
  renewals.cancel();
  AuthTokenHandler.refreshPromise = null;
  AuthTokenHandler.lastRefreshFailedAt = null;
}

/** Stores the tokens of a new sign-in. */
export function setTokenDataInStorage(tokens: SessionTokens): Promise<void> {
  forgetRenewals();
  return storeTokens(tokens);
}

/**
 * Signs out at the backend, without waiting for the response, and removes the stored credentials. A running renewal
 * can't restore them.
 */
export function endStoredSession(): Promise<void> {
  forgetRenewals();
  return removeTokenData((token) => {
    if (!token) return;
    sendBackendRequest(ApiEndpoints.logout(), { method: Methods.POST }, token).catch(() => {
      // The user is signed out on the device all the same.
    });
  });
}
