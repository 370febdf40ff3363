/** What a mailed code confirms. */
export const VerificationActionType = {
  ConfirmEmail: "ConfirmEmail",
  ResetPassword: "ResetPassword",
  DeleteAccount: "DeleteAccount",
  UpdateEmail: "UpdateEmail",
} as const;
/**
 * Shares its name with the object above, so one import serves as value and type.
 */
export type VerificationActionType = keyof typeof VerificationActionType;
