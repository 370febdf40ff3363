import { mailCode, readRefusal } from "#/account/codes/mailedCodes";
import { getErrorFeedbackMessageKey } from "#/texts/failureTexts";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { callLmrApi, Methods } from "#/services/backendClient";
import type { AppTextKey } from "#/texts/AppTextKey";

/** Has a code mailed to an address that no account uses yet. Gives the message to show when that can't be. */
export async function requestNewAddress(email: string): Promise<AppTextKey | undefined> {
  try {
    const response = await callLmrApi(ApiEndpoints.checkIfUsernameIsAvailable(email));
    const isAvailable = response.ok ? ((await response.json()) as unknown) : undefined;
    if (isAvailable === false) return "email_AlreadyLinked";
    if (isAvailable !== true) return "clinicUnknownError";
  } catch {
    return "clinicUnknownError";
  }
  return (await mailCode("UpdateEmail", email)) ? undefined : "clinicUnknownError";
}

export async function confirmAddress(email: string, verificationCode: string): Promise<void> {
  const response = await callLmrApi(ApiEndpoints.emailConfirm(), {
    method: Methods.POST,
    data: { email, verificationCode },
  });
  if (!response.ok) throw new Error("The address was not confirmed.");
}

/** Gives the message to show when the address isn't taken over. */
export async function setAddress(email: string, code: string): Promise<AppTextKey | undefined> {
  try {
    const response = await callLmrApi(ApiEndpoints.updateEmailByCode(), {
      method: Methods.PUT,
      data: { email, code },
    });
    return response.ok ? undefined : getErrorFeedbackMessageKey(await readRefusal(response));
  } catch {
    return "genericError_withTryAgain";
  }
}
