import { getErrorFeedbackMessageKey, getFailureTextKey } from "#/texts/failureTexts";
import type { VerificationActionType } from "#/account/session/VerificationActionType";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { readNothing, readRecord } from "#/services/answerReaders";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { AppTextKey } from "#/texts/AppTextKey";

/** Codes are valid for ten minutes. */
const CODE_LIFE_MS = 9 * 60_000;

interface MailedCode {
  type: VerificationActionType;
  email?: string;
  at: number;
}
let latest: MailedCode | undefined;

async function requestCode(address: string, type: VerificationActionType, email?: string) {
  const data = { email, type };
  const { ok } = await askBackend(address, readNothing, { method: Methods.POST, data });
  if (ok) latest = { type, email, at: Date.now() };
  return ok;
}

/** Whether a valid code was mailed already. Then coming back to the step doesn't mail another one. */
export function isCodeMailed(type: VerificationActionType, email: string): boolean {
  const age = Date.now() - (latest?.at ?? 0);
  return latest?.type === type && latest.email === email && age >= 0 && age < CODE_LIFE_MS;
}

/** Requests a code by mail. Without an address it goes to the account's own. */
export const mailCode = (type: VerificationActionType, email?: string): Promise<boolean> =>
  requestCode(ApiEndpoints.sendVerificationCode(), type, email);

/** Requests a new code, which replaces the former one. */
export const mailCodeAgain = (type: VerificationActionType, email: string): Promise<boolean> =>
  requestCode(ApiEndpoints.resendCode(), type, email);

/** Gives the key of the error text when the code is refused. */
export async function checkCode(
  type: VerificationActionType,
  email: string,
  code: string,
): Promise<AppTextKey | undefined> {
  const answer = await askBackend(
    ApiEndpoints.verifyCode(),
    readRecord<{ success: boolean; errorFeedbackKey?: string }>(),
    { method: Methods.POST, data: { email, code, type } },
  );
  if (!answer.ok) return getFailureTextKey(answer);
  const { success, errorFeedbackKey } = answer.value;
  return success === true ? undefined : getErrorFeedbackMessageKey(errorFeedbackKey);
}
