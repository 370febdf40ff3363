/**
 * Judges a new password by length, then by variety, then by its repetition, and reports the first
 * failure.
 */
export enum PasswordValidationStatus {
  /**
   * Has the value 0 and is therefore falsy, so callers must compare with it and not test for
   * truth.
   */
  Valid,
  InvalidLength,
  InvalidComplexity,
  PasswordsDoNotMatch,
}

/** The one rule for new passwords. They are never trimmed. */
export function validatePassword(
  password: string,
  confirmation?: string,
): PasswordValidationStatus {
  if (password.length < 8) return PasswordValidationStatus.InvalidLength;
  // Counts distinct code points, whereas length counts UTF-16 units. Four equal emojis have a
  // length of 8 and pass the line above, but the set has size 1.
  if (new Set(password).size < 4) return PasswordValidationStatus.InvalidComplexity;
  // Undefined means that the form has no second field. An empty string means that it was not
  // filled in, and falls through to the mismatch.
  if (confirmation === undefined || confirmation === password)
    return PasswordValidationStatus.Valid;
  return PasswordValidationStatus.PasswordsDoNotMatch;
}
