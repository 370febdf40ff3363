import type { Failure } from "#/services/askBackend";
import type { ErrorFeedbackKey } from "#/services/records";
import type { AppTextKey } from "./AppTextKey";

const messages: Partial<Record<string, AppTextKey>> = {
  EmailAlreadyLinked: "email_AlreadyLinked",
  OrganizationSsoRequired: "organizationSsoRequired",
  InvalidEmail: "register_invalidEmail",
  InvalidVerificationCode: "codeVerification_invalidCode",
  UserNotFound: "accountNotFoundError",
  IncorrectPassword: "incorrectPasswordError",
  AccountDeactivated: "accountDeactivatedError",
  ExpiredVerificationCode: "codeVerification_expiredCode",
  UserAlreadyExists: "accountDuplicateError",
} satisfies Partial<Record<ErrorFeedbackKey, AppTextKey>>;

/** Gives the key of the text for the backend's refusal, or `otherwise` if there is none. */
export function getErrorFeedbackMessageKey(
  key?: string | null,
  otherwise: AppTextKey = "genericError_withTryAgain",
): AppTextKey {
  return (key && Object.hasOwn(messages, key) && messages[key]) || otherwise;
}

/** Gives the key of the text that explains a failure to the user. */
export const getFailureTextKey = ({ key }: Failure, otherwise?: AppTextKey): AppTextKey =>
  getErrorFeedbackMessageKey(key, otherwise);
