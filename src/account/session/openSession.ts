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

/** The user is waiting at the button. */
const LONGEST_WAIT_MS = 10_000;
const LONGEST_WAIT_FOR_USER_MS = 8000;
/** After that the user gets in, and organizations are fetched again behind the app. */
const LONGEST_WAIT_FOR_PLACES_MS = 5000;
/** Feature flags that arrive later would change the first screen while it is used. */
const LONGEST_WAIT_FOR_FLAGS_MS = 2000;

export interface LoginOutcome {
  isError: boolean;
  errorMessageKey?: AppTextKey;
  /** Set when there was no usable answer. */
  why?: Failure["why"];
}

export interface SignInRequest {
  address: string;
  data: object;
  source: LoginSource;
}

interface Options {
  /** Called if this sign-in has created the account. */
  onNewUser?: () => void;
  /** Runs once the tokens are stored. */
  beforeCompletion?: () => void;
  /** Given when the app signs in by itself. The stored data of the same user is then kept. */
  username?: string;
  /** Aborts the sign-in, for example when the user goes back. */
  signal?: AbortSignal;
}

interface SignInReply extends AuthResult {
  isNewUser?: boolean;
  authResult?: AuthResult;
}

const givenUp: LoginOutcome = { isError: false };
const refused = (errorMessageKey: AppTextKey): LoginOutcome => ({ isError: true, errorMessageKey });
/** The credentials were accepted, but the user's record couldn't be fetched. */
const unfinished: LoginOutcome = { ...refused("genericError_withTryAgain"), why: "broken" };

/** Signs in. Every kind of sign-in goes through here. */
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
  // An automatic sign-in doesn't replace a user who has signed in meanwhile.
  const isOutdated = username !== undefined && selectIsSignedIn(getStore().getState());
  if (signal?.aborted || isOutdated) return givenUp;
  if (!answer.ok) return { ...refused(getFailureTextKey(answer)), why: answer.why };
  const { authResult, isNewUser, ...reply } = answer.value;
  const result = authResult ?? reply;
  const tokens = readTokens(result);
  // Some backends report a success without tokens.
  if (result.success !== true || !tokens)
    return refused(getErrorFeedbackMessageKey(result.errorFeedbackKey));

  const former = selectUserInfo(getStore().getState());
  // Clears the data of another user whose session was never ended.
  if (former && !isLoginOf(former, username)) getStore().dispatch(signOut());
  // Signs out at once, before the next sign-in can begin.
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
    // Without a user the session is ended below.
  } finally {
    // A finished sign-in removes its screen, which also aborts the signal.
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

/** Fetches the user's record, with retries, since a failure undoes the sign-in. */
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
  // After an automatic sign-in the stored record may serve.
  return user ?? selectUserInfo(getStore().getState());
}

function isLoginOf(user: UserInfo, username?: string): boolean {
  const name = username?.toLowerCase();
  return [user.username, user.email].some((own) => !!own && own.trim().toLowerCase() === name);
}
