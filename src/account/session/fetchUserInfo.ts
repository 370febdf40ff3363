import { readUserInfo } from "#/organization/accountRecords";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { callLmrApi } from "#/services/backendClient";
import type { UserInfo } from "#/services/records";

/** "undecided": the backend failed, or nothing usable came back. */
export type UserCheck = UserInfo | "refused" | "undecided";

/** Asks whose tokens are stored. */
export async function checkStoredUser(): Promise<UserCheck> {
  try {
    const response = await callLmrApi(ApiEndpoints.userInfo());
    if (!response.ok) return response.status >= 500 ? "undecided" : "refused";
    const record = (await response.json()) as Partial<UserInfo> | null;
    return (record && readUserInfo(record)) ?? "undecided";
  } catch {
    return "undecided";
  }
}

/** The record of the holder of the stored tokens, or nothing when it can't be had. */
export async function fetchUserInfo(): Promise<UserInfo | null> {
  const check = await checkStoredUser();
  return typeof check === "object" ? check : null;
}
