import { AuthTokenHandler } from "#/services/authTokenHandler";
import { checkStoredUser, type UserCheck } from "./fetchUserInfo";
import { unlessOffline } from "./offlineSession";

type ReturningUserCheck = UserCheck | "expired" | "offline";

let begun: Promise<ReturningUserCheck> | undefined;

async function ask(): Promise<UserCheck | "expired"> {
  return (await AuthTokenHandler.hasValidToken()) ? checkStoredUser() : "expired";
}

const check = () => unlessOffline(ask());

/** Lets the question go out while the steps before the login still wait for other answers: one wait serves all. */
export function beginReturningUserCheck(): void {
  begun ??= check();
}

/** Asks whose tokens are stored, if these are still good. What was begun early answers once. */
export async function checkReturningUser(): Promise<ReturningUserCheck> {
  const early = await begun;
  begun = undefined;
  // The network may have come up since: a question that failed before decides nothing.
  return early === undefined || early === "undecided" ? check() : early;
}
