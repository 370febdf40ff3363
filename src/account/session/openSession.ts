import { selectIsSignedIn, signOutAndClearData } from "#/account/authSection";
import { selectUserInfo } from "#/organization/accountSection";
import { fetchFeatureFlags } from "#/organization/fetchFeatureFlags";
import { fetchOrganizations } from "#/organization/fetchOrganizations";
import { wait } from "#/platform/scheduling/wait";
import { readRecord } from "#/services/answerReaders";
import { askBackend, type Failure } from "#/services/askBackend";
import { setTokenDataInStorage, watchSession } from "#/services/authTokenHandler";
import { Methods } from "#/services/backendClient";
import { readTokens } from "#/services/readTokens";
import type { AuthResult, UserInfo } from "#/services/records";
import { signOut } from "#/state/signOut";
import { getStore } from "#/state/storeHandle";
import type { AppTextKey } from "#/texts/AppTextKey";
import { getErrorFeedbackMessageKey, getFailureTextKey } from "#/texts/failureTexts";
import { completeLogin } from "./completeLogin";
import { fetchUserInfo } from "./fetchUserInfo";
import type { LoginSource } from "./LoginSource";

/** Somebody stands before the button. */
const LONGEST_WAIT_MS = 10_000;
const LONGEST_WAIT_FOR_USER_MS = 8000;
/** Where the user works is asked for again once they are in. */
const LONGEST_WAIT_FOR_PLACES_MS = 5000;
/** What comes later changes the first screen under the finger. */
const LONGEST_WAIT_FOR_FLAGS_MS = 2000;

export interface LoginOutcome {
  isError: boolean;
  errorMessageKey?: AppTextKey;
  /** Where the backend didn't decide. */
  why?: Failure["why"];
}

export interface SignInRequest {
  address: string;
  data: object;
  source: LoginSource;
}

interface Options {
  /** For a first sign-in that has just made the account. */
  onNewUser?: () => void;
  /** Runs once the tokens are stored. */
  beforeCompletion?: () => void;
  /** Whose sign-in it is, where the app signs in by itself: their stored account then stays. */
  username?: string;
  /** Ends the sign-in at any point before its end, as when the user goes back. */
  signal?: AbortSignal;
}

interface SignInReply extends AuthResult {
  isNewUser?: boolean;
  authResult?: AuthResult;
}

const givenUp: LoginOutcome = { isError: false };
const refused = (errorMessageKey: AppTextKey): LoginOutcome => ({ isError: true, errorMessageKey });
/** The name and password are good, and another try may well get in. */
const unfinished: LoginOutcome = { ...refused("genericError_withTryAgain"), why: "broken" };

/** The one way from a request to sign in, whatever its kind, to a signed-in user. */
export async function openSession(
  { address, data, source }: SignInRequest,
  { onNewUser, beforeCompletion, username, signal }: Options = {},
): Promise<LoginOutcome> {
  const answer = await askBackend(address, readRecord<SignInReply>(), {
    method: Methods.POST,
    data,
    signal,
    skipAuth: true,
    longestWaitMs: LONGEST_WAIT_MS,
  });
  // Whoever has come in meanwhile stays, where nobody asked for this sign-in.
  const isOutdated = username !== undefined && selectIsSignedIn(getStore().getState());
  if (signal?.aborted || isOutdated) return givenUp;
  if (!answer.ok) return { ...refused(getFailureTextKey(answer)), why: answer.why };
  const { authResult, isNewUser, ...reply } = answer.value;
  const result = authResult ?? reply;
  const tokens = readTokens(result);
  // Without tokens nobody is signed in, whatever the answer claims.
  if (result.success !== true || !tokens)
    return refused(getErrorFeedbackMessageKey(result.errorFeedbackKey));

  const former = selectUserInfo(getStore().getState());
  // A session that never ended properly, such as another user's on a managed device.
  if (former && !isLoginOf(former, username)) getStore().dispatch(signOut());
  // At once, so that nothing of it meets the next sign-in.
  const giveUp = () => void getStore().dispatch(signOut());
  signal?.addEventListener("abort", giveUp);
  const storing = setTokenDataInStorage(tokens);
  const isSameSession = watchSession();
  let user: UserInfo | null = null;
  try {
    await storing;
    if (isNewUser) onNewUser?.();
    beforeCompletion?.();
    user = await fetchAccount(isSameSession);
  } catch {
    // Nothing of a half-stored session stays.
  } finally {
    // The end of a sign-in takes its screen away too.
    signal?.removeEventListener("abort", giveUp);
  }
  if (!isSameSession()) return givenUp;
  if (user) {
    await completeLogin(source, user);
    return { isError: false };
  }
  signOutAndClearData();
  return unfinished;
}

/** Asks more than once: a single failed answer must not undo a sign-in. */
async function fetchAccount(isSameSession: () => boolean): Promise<UserInfo | null> {
  const places = Promise.race([fetchOrganizations(), wait(LONGEST_WAIT_FOR_PLACES_MS)]);
  const flags = Promise.race([fetchFeatureFlags(), wait(LONGEST_WAIT_FOR_FLAGS_MS)]);
  const endsAt = Date.now() + LONGEST_WAIT_FOR_USER_MS;
  let user: UserInfo | null = null;
  for (const pause of [0, 300, 1000, 3000]) {
    const longestWaitMs = endsAt - pause - Date.now();
    if (user || longestWaitMs <= 0) break;
    await wait(pause);
    if (isSameSession()) user = await fetchUserInfo({ longestWaitMs });
  }
  await Promise.all([places, flags]);
  // Only where the app signs in by itself is something still stored of the same user.
  return user ?? selectUserInfo(getStore().getState());
}

function isLoginOf(user: UserInfo, username?: string): boolean {
  const name = username?.toLowerCase();
  return [user.username, user.email].some((own) => !!own && own.trim().toLowerCase() === name);
}
