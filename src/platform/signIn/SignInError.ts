type SignInFailure = "cancelled" | "blocked" | "unavailable" | "failed";

export class SignInError extends Error {
  /** "blocked": the browser blocked the sign-in window. */
  readonly reason: SignInFailure;

  constructor(reason: SignInFailure, cause?: unknown) {
    super(`Sign-in ended: ${reason}`, { cause });
    this.name = "SignInError";
    this.reason = reason;
  }
}
