import { readUserInfo } from "#/organization/accountRecords";
import { readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import type { ApiRequestOptions } from "#/services/backendClient";
import type { UserInfo } from "#/services/records";

/**
 * The record of the holder of the stored tokens, or nothing when it can't be had now. That says nothing about the
 * session: it ends by itself when its tokens are refused.
 */
export async function fetchUserInfo(options?: ApiRequestOptions): Promise<UserInfo | null> {
  const answer = await askBackend(ApiEndpoints.userInfo(), readRecord(readUserInfo), options);
  return answer.ok ? answer.value : null;
}
