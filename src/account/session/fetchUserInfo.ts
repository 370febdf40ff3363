import { ApiEndpoints } from "#/services/apiEndpoints";
import { callLmrApi } from "#/services/backendClient";
import type { UserInfo } from "#/services/records";

/** The record of the holder of the stored tokens, or nothing when it can't be had. */
export async function fetchUserInfo(): Promise<UserInfo | null> {
  try {
    const response = await callLmrApi(ApiEndpoints.userInfo());
    return response.ok ? ((await response.json()) as UserInfo | null) : null;
  } catch {
    return null;
  }
}
