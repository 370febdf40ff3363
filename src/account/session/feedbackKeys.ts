import type { ErrorFeedbackKey as Key } from "#/services/records";
import type { AppTextKey } from "#/texts/AppTextKey";

/** Why the backend refused something that concerns an account. */
export const ErrorFeedbackKey = {
  UserAlreadyExists: "UserAlreadyExists",
  PasswordTooWeak: "PasswordTooWeak",
  InvalidEmail: "InvalidEmail",
  InvalidDeviceKey: "InvalidDeviceKey",
  UserNotFound: "UserNotFound",
  IncorrectPassword: "IncorrectPassword",
  AccountDeactivated: "AccountDeactivated",
  InvalidVerificationCode: "InvalidVerificationCode",
  ExpiredVerificationCode: "ExpiredVerificationCode",
  EmailAlreadyLinked: "EmailAlreadyLinked",
  OrganizationSsoRequired: "OrganizationSsoRequired",
} as const satisfies { [Name in Key]: Name };
export type ErrorFeedbackKey = Key;

/** What a mailed code is good for. */
export const VerificationActionType = {
  ConfirmEmail: "ConfirmEmail",
  ResetPassword: "ResetPassword",
  DeleteAccount: "DeleteAccount",
  UpdateEmail: "UpdateEmail",
} as const;
export type VerificationActionType = keyof typeof VerificationActionType;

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
} satisfies Partial<Record<Key, AppTextKey>>;

/** The text that explains a refusal to the user. */
export function getErrorFeedbackMessageKey(key?: string | null): AppTextKey {
  return (key && Object.hasOwn(messages, key) && messages[key]) || "genericError_withTryAgain";
}
