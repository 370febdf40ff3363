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

/** The text that explains the backend's refusal, or `otherwise` when it has no text of its own. */
export function getErrorFeedbackMessageKey(
  key?: string | null,
  otherwise: AppTextKey = "genericError_withTryAgain",
): AppTextKey {
  return (key && Object.hasOwn(messages, key) && messages[key]) || otherwise;
}

/** What to tell the user about a failure. */
export const getFailureTextKey = ({ key }: Failure, otherwise?: AppTextKey): AppTextKey =>
  getErrorFeedbackMessageKey(key, otherwise);
