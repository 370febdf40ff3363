import { getErrorFeedbackMessageKey, getFailureTextKey } from "#/texts/failureTexts";
import type { VerificationActionType } from "#/account/session/VerificationActionType";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { readNothing, readRecord } from "#/services/answerReaders";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { AppTextKey } from "#/texts/AppTextKey";

const isAccepted = async (address: string, data: object): Promise<boolean> =>
  (await askBackend(address, readNothing, { method: Methods.POST, data })).ok;

/** Has a code mailed. One for deleting the account needs no address: it goes to the account's own. */
export const mailCode = (type: VerificationActionType, email?: string): Promise<boolean> =>
  isAccepted(ApiEndpoints.sendVerificationCode(), { email, type });

/** A new code, which replaces the one mailed before. */
export const mailCodeAgain = (type: VerificationActionType, email: string): Promise<boolean> =>
  isAccepted(ApiEndpoints.resendCode(), { email, type });

/** Gives the message to show when the code doesn't hold. */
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
