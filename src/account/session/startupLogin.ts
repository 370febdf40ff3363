import { selectIsSignedIn } from "#/account/authSection";
import { getManagedAppConfig } from "#/account/sso/managedAppConfig";
import { getManagedLogin } from "#/account/sso/managedLogin";
import { selectUserInfo } from "#/organization/accountSection";
import { fetchOrganizations } from "#/organization/fetchOrganizations";
import { wait } from "#/platform/scheduling/wait";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { AuthTokenHandler, getStoredTokenData, watchSession } from "#/services/authTokenHandler";
import type { UserInfo } from "#/services/records";
import { tryUntilDone } from "#/services/tryUntilDone";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { postAuthRefreshRequested } from "#/state/startupActions";
import {
  type Cancel,
  runAfterStartupCompletion,
  runAfterStartupCompletionInteractions,
} from "#/state/startupCompletion";
import { getStore } from "#/state/storeHandle";
import { completeLogin } from "./completeLogin";
import { fetchUserInfo } from "./fetchUserInfo";
import { openSession } from "./openSession";
import { unlessSilent } from "./unlessSilent";

/** After that the app starts signed out, and decides again when the storage answers. */
const LONGEST_STORAGE_WAIT_MS = 800;

/** Null: the request failed. Undefined: there was no answer in time. */
type StoredUser = UserInfo | null | undefined;

let early: Promise<StoredUser> | undefined;

/** Sends the request early, while the start still waits for other answers. */
export function beginReturningUserCheck(): void {
  early ??= AuthTokenHandler.hasValidToken().then((isValid) =>
    isValid ? unlessSilent(fetchUserInfo()) : null,
  );
}

async function checkReturningUser(): Promise<StoredUser> {
  const user = early ? await early : null;
  early = undefined;
  // The network may have come up since.
  return user === null ? unlessSilent(fetchUserInfo()) : user;
}

const renewThenFetchUser = async () =>
  (await AuthTokenHandler.refreshToken()) ? fetchUserInfo() : null;

/** "none": the device's management has set no credentials, or they aren't good. */
type ManagedSignIn = "done" | "none" | "unanswered";

async function signInManagedDevice(): Promise<ManagedSignIn> {
  const login = getManagedLogin(await getManagedAppConfig());
  if (!login) return "none";
  const { username } = login;
  const outcome = await openSession(
    { address: ApiEndpoints.login(), data: login, source: "MobileDeviceManagement" },
    { username },
  );
  if (!outcome.isError) return "done";
  return outcome.why && outcome.why !== "refused" ? "unanswered" : "none";
}

/** Receives the function that cancels postponed work. */
type Later = (cancel: Cancel) => void;

/** Signs a managed device in. Without an answer it goes on trying, since its user doesn't know the password. */
async function signInUnattended(later: Later): Promise<ManagedSignIn> {
  const outcome = await signInManagedDevice();
  const signInLate = async () =>
    selectIsSignedIn(getStore().getState()) || (await signInManagedDevice()) !== "unanswered";
  if (outcome === "unanswered") later(tryUntilDone(signInLate));
  return outcome;
}

const refreshAccountLater = (later: Later) =>
  later(runAfterStartupCompletion(() => void getStore().dispatch(postAuthRefreshRequested())));

/** Decides at the start of the app whether the user is signed in. A stored session ends only when its tokens are refused. */
export async function decideStartupLogin(later: Later): Promise<void> {
  const hasEnteredApp = selectHasEnteredApp(getStore().getState());
  const hasValidToken = hasEnteredApp && (await AuthTokenHandler.hasValidToken());
  const managed = hasValidToken ? "none" : await unlessSilent(signInUnattended(later));
  if (managed === "done") {
    if (hasEnteredApp) refreshAccountLater(later);
    return;
  }

  const isSameSession = watchSession();
  const reading = getStoredTokenData();
  const stored = await Promise.race([reading, wait(LONGEST_STORAGE_WAIT_MS)]);
  if (!stored) void reading.then(decideLateLogin);
  if (!stored?.token || !stored.refreshToken) return;

  const user = await (hasValidToken ? checkReturningUser() : unlessSilent(renewThenFetchUser()));
  // A refusal has signed the user out already.
  if (!isSameSession()) return;
  // Without an answer the app opens with its stored data, so that it can be used with a patient.
  const known = user ?? selectUserInfo(getStore().getState());
  if (known) await completeLogin("returning", known);
  if (!user) later(tryUntilDone(() => confirmSession(isSameSession, later)));
  else if (hasEnteredApp) refreshAccountLater(later);
  if (user && hasValidToken)
    later(runAfterStartupCompletionInteractions(() => void AuthTokenHandler.refreshToken()));
  if (known && !hasEnteredApp) await unlessSilent(fetchOrganizations());
}

let lateDecision: Promise<void> | undefined;
/** Work postponed by the last decision. The next one cancels it, or several would sign in side by side. */
let leftForLater: Cancel[] = [];

/** Signs in from the landing screen when the stored session could only be read late. */
export function decideLateLogin(): void {
  if (lateDecision || selectIsSignedIn(getStore().getState())) return;
  for (const cancel of leftForLater) cancel();
  leftForLater = [];
  lateDecision = decideStartupLogin((cancel) => void leftForLater.push(cancel)).finally(
    () => (lateDecision = undefined),
  );
}

/** Checks a session that was opened from stored data. True when that is done. */
async function confirmSession(isSameSession: () => boolean, later: Later): Promise<boolean> {
  const user = await fetchUserInfo();
  if (!isSameSession()) return true;
  if (!user) return false;
  if (!selectIsSignedIn(getStore().getState())) await completeLogin("returning", user);
  refreshAccountLater(later);
  return true;
}
