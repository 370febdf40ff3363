import { getErrorFeedbackMessageKey } from "#/texts/failureTexts";
import type { VerificationActionType } from "#/account/session/feedbackKeys";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { callLmrApi, Methods } from "#/services/backendClient";
import type { ErrorFeedbackKey } from "#/services/records";
import type { AppTextKey } from "#/texts/AppTextKey";

async function isAccepted(address: string, data: object): Promise<boolean> {
  try {
    return (await callLmrApi(address, { method: Methods.POST, data })).ok;
  } catch {
    return false;
  }
}

/** Has a code mailed. One for deleting the account needs no address: it goes to the account's own. */
export const mailCode = (type: VerificationActionType, email?: string): Promise<boolean> =>
  isAccepted(ApiEndpoints.sendVerificationCode(), { email, type });

/** A new code, which replaces the one mailed before. */
export const mailCodeAgain = (type: VerificationActionType, email: string): Promise<boolean> =>
  isAccepted(ApiEndpoints.resendCode(), { email, type });

/** Why the backend refused something, from the key in its answer. */
export async function readRefusal(response: Response): Promise<ErrorFeedbackKey | undefined> {
  try {
    return ((await response.json()) as { errorFeedbackKey?: ErrorFeedbackKey } | null)
      ?.errorFeedbackKey;
  } catch {
    return undefined;
  }
}

/** Gives the message to show when the code doesn't hold. */
export async function checkCode(
  type: VerificationActionType,
  email: string,
  code: string,
): Promise<AppTextKey | undefined> {
  try {
    const data = { email, code, type };
    const response = await callLmrApi(ApiEndpoints.verifyCode(), { method: Methods.POST, data });
    const answer = (await response.json()) as { success?: boolean; errorFeedbackKey?: string };
    return answer.success === true
      ? undefined
      : getErrorFeedbackMessageKey(answer.errorFeedbackKey);
  } catch {
    return "genericError_withTryAgain";
  }
}
