/*
 * Holds the backend calls for an email address: checking and mailing a code to a new one,
 * confirming the recorded one and setting the new one. The last two return the raw answer, so the
 * caller can tell a refusal from a lost answer.
 */
import { mailCode } from "#/account/codes/mailedCodes";
import { readJson, readNothing } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { type Answer, askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { AppTextKey } from "#/texts/AppTextKey";

/** Mails a code to an address that no account uses yet. Gives the key of the error text if that fails. */
export async function requestNewAddress(email: string): Promise<AppTextKey | undefined> {
  const answer = await askBackend(ApiEndpoints.checkIfUsernameIsAvailable(email), readJson);
  if (answer.ok && answer.value === false) return "email_AlreadyLinked";
  // Anything but a clear true counts as a failure, so no code is mailed on an unreadable answer.
  if (!answer.ok || answer.value !== true) return "clinicUnknownError";
  return (await mailCode("UpdateEmail", email)) ? undefined : "clinicUnknownError";
}

export const confirmAddress = (email: string, verificationCode: string): Promise<Answer<void>> =>
  askBackend(ApiEndpoints.emailConfirm(), readNothing, {
    method: Methods.POST,
    data: { email, verificationCode },
  });

/**
 * Here the code's field is called code, whereas confirmAddress sends it as verificationCode.
 */
export const setAddress = (email: string, code: string): Promise<Answer<void>> =>
  askBackend(ApiEndpoints.updateEmailByCode(), readNothing, {
    method: Methods.PUT,
    data: { email, code },
  });
