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

/** Before each new try: a phone's protected store can be busy for a moment. */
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
/** Undefined where the storage can't be read, which says nothing about the session. */
export const findRefreshToken = (): Promise<string | null | undefined> =>
  readPatiently(REFRESH_TOKEN).catch(() => undefined);

/** For telling the backend of a sign-out, should the storage fail by then. */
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

/** A phone's protected store takes several milliseconds for each value, and every request needs three. */
let atHand: StoredTokenData | null = null;

/** Fails where the storage can't be read: a request without its token would be refused. */
export async function requireTokenData(): Promise<StoredTokenData> {
  // Another tab may have changed what a browser holds.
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

/** In this tab of the browser, or by this start of the app. */
let storedHere: string | undefined;
export const isStoredHere = (refreshToken: string): boolean => refreshToken === storedHere;

/** Tokens that the device refuses to store still hold until the app ends, so the user gets in all the same. */
async function write({ token, refreshToken, tokenExpiryDate, roles }: SessionTokens) {
  atHand = null;
  storedHere = refreshToken;
  lastToken = token;
  let failure: unknown;
  // The expiry comes last: an interrupted write then leaves a token that is renewed before it is used.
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

/** Asked after all changes under way: whether the session of this token still stands. */
export const isStillStored = (refreshToken: string): Promise<boolean> =>
  changes.add(async () => (await getRefreshTokenFromStorage()) === refreshToken);

/** Stores renewed tokens, unless the session they belong to has ended meanwhile. */
export function storeRenewedTokens(
  renewed: SessionTokens,
  sentRefreshToken: string,
  isCurrent: () => boolean,
) {
  return changes.add(async () => {
    // Another tab may have signed out: then what was sent is no longer stored.
    if (!isCurrent() || (await getRefreshTokenFromStorage()) !== sentRefreshToken || !isCurrent())
      return false;
    await write(renewed);
    return true;
  });
}

/** Removes the stored session in one step, and hands on its access token for telling the backend of the sign-out. */
export function removeTokenData(sayGoodbye: (token: string | null) => void): Promise<void> {
  return changes.add(async () => {
    atHand = null;
    // Asked for before the removal, so it is still found. A second try would come too late.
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
