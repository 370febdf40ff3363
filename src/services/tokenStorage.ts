import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { wait } from "#/platform/scheduling/wait";
import { secureStorage } from "#/platform/storage";
import { isWebBuild } from "#/platform/target";
import type { AccountRole, IsoDate } from "#/services/records";
import {
  FirebaseCrashlyticsLogger,
  TOKEN_REFRESH_ERROR,
} from "#/services/telemetry/FirebaseCrashlyticsLogger";

export const TOKEN = "narvo.kvo.token";
export const REFRESH_TOKEN = "narvo.kvo.refreshToken";
export const TOKEN_EXPIRY_DATE = "narvo.kvo.tokenExpiryDate";
export const ROLES = "narvo.kvo.userRoles";

/** Earlier versions kept a clinic's sign-in under this key. */
const OLD_CLINIC_LOGIN = "CLINIC_LOGIN_INFORMATION";

export interface StoredTokenData {
  token: string | null;
  refreshToken: string | null;
  tokenExpiryDate: string | null;
}

const changes = createPromiseQueue();

/** Delays before reading again: a phone's secure storage can be busy for a moment. */
const PAUSES_MS = [50, 200];

async function readPatiently(key: string): Promise<string | null> {
  for (const pause of PAUSES_MS) {
    try {
      return await secureStorage.getItem(key);
    } catch {
      await wait(pause);
    }
  }
  return secureStorage.getItem(key);
}

const read = (key: string) => readPatiently(key).catch(() => null);

export const getAuthTokenFromStorage = () => read(TOKEN);
const getRefreshTokenFromStorage = () => read(REFRESH_TOKEN);
/** Gives undefined if the storage can't be read. Then the user may still be signed in. */
export const findRefreshToken = (): Promise<string | null | undefined> =>
  readPatiently(REFRESH_TOKEN).catch(() => undefined);

/** Needed to sign out at the backend if the storage fails. */
let lastToken: string | null = null;

async function readTokenData(): Promise<StoredTokenData> {
  const [token, refreshToken, tokenExpiryDate] = await Promise.all(
    [TOKEN, REFRESH_TOKEN, TOKEN_EXPIRY_DATE].map(readPatiently),
  );
  lastToken = token ?? null;
  return {
    token: token ?? null,
    refreshToken: refreshToken ?? null,
    tokenExpiryDate: tokenExpiryDate ?? null,
  };
}

/** Cached on phones, whose secure storage takes several milliseconds for each of the three values. */
let atHand: StoredTokenData | null = null;

/** Rejects if the storage can't be read, since a request without a token would be refused. */
export async function requireTokenData(): Promise<StoredTokenData> {
  // No cache in browsers, where another tab may have changed the tokens.
  if (isWebBuild) return readTokenData();
  if (atHand) return atHand;
  return changes.add(async () => {
    const data = atHand ?? (await readTokenData());
    if (data.token) atHand = data;
    return data;
  });
}

export const getStoredTokenData = (): Promise<StoredTokenData> =>
  requireTokenData().catch(() => ({ token: null, refreshToken: null, tokenExpiryDate: null }));

export interface SessionTokens {
  token: string;
  refreshToken: string;
  tokenExpiryDate: IsoDate;
  roles: AccountRole[];
}

/** The refresh token that was stored by this tab, or since this start of the app. */
let storedHere: string | undefined;
export const isStoredHere = (refreshToken: string): boolean => refreshToken === storedHere;

/** Doesn't reject if the device can't store the tokens: the user stays signed in until the app closes. */
async function write({ token, refreshToken, tokenExpiryDate, roles }: SessionTokens) {
  atHand = null;
  storedHere = refreshToken;
  lastToken = token;
  let failure: unknown;
  // The expiry is written last. If writing is interrupted, the token is renewed before it is used.
  for (const [key, value] of [
    [REFRESH_TOKEN, refreshToken],
    [ROLES, JSON.stringify(roles ?? [])],
    [TOKEN, token],
    [TOKEN_EXPIRY_DATE, tokenExpiryDate],
  ] as const)
    await secureStorage.setItem(key, value).catch((error: unknown) => (failure = error));
  if (failure === undefined) return;
  FirebaseCrashlyticsLogger.logAppError(
    TOKEN_REFRESH_ERROR,
    "Failed to store new access and refresh tokens.",
    failure instanceof Error ? failure.message : String(failure),
  );
}

export const storeTokens = (tokens: SessionTokens): Promise<void> =>
  changes.add(() => write(tokens));

/** Tells whether the refresh token is still the stored one, after all running changes. */
export const isStillStored = (refreshToken: string): Promise<boolean> =>
  changes.add(async () => (await getRefreshTokenFromStorage()) === refreshToken);

/** Stores renewed tokens, unless their session has ended since. */
export function storeRenewedTokens(
  renewed: SessionTokens,
  sentRefreshToken: string,
  isCurrent: () => boolean,
) {
  return changes.add(async () => {
    // If another tab has signed out, the sent refresh token is no longer stored.
    if (!isCurrent() || (await getRefreshTokenFromStorage()) !== sentRefreshToken || !isCurrent())
      return false;
    await write(renewed);
    return true;
  });
}

/** Removes the stored session in one step. `sayGoodbye` gets its access token, to sign out at the backend. */
export function removeTokenData(sayGoodbye: (token: string | null) => void): Promise<void> {
  return changes.add(async () => {
    atHand = null;
    // Read before the removal, and only once: after it, the token is gone.
    const token = secureStorage.getItem(TOKEN).catch(() => lastToken);
    const removal = secureStorage.removeMany([
      OLD_CLINIC_LOGIN,
      TOKEN,
      REFRESH_TOKEN,
      TOKEN_EXPIRY_DATE,
      ROLES,
    ]);
    sayGoodbye(await token);
    await removal;
  });
}
