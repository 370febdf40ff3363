/*
 * Offers the backend's refusal reasons and the purposes of mailed codes as objects whose values
 * equal their keys. The `satisfies` clause ties the refusal reasons to the imported union, so a
 * missing, extra or misspelt key fails the type check.
 */
import type { ErrorFeedbackKey as Key } from "#/services/records";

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
/**
 * Derived from the object's own keys, so a new entry there extends the type by itself.
 */
export type VerificationActionType = keyof typeof VerificationActionType;
