import { readUserInfo } from "#/organization/accountRecords";
import { readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import type { ApiRequestOptions } from "#/services/backendClient";
import type { UserInfo } from "#/services/records";

/**
 * The signed-in user's record, or null if it can't be fetched. That doesn't end the session: only refused tokens
 * do.
 */
export async function fetchUserInfo(options?: ApiRequestOptions): Promise<UserInfo | null> {
  const answer = await askBackend(ApiEndpoints.userInfo(), readRecord(readUserInfo), options);
  return answer.ok ? answer.value : null;
}
