import { randomInt } from "node:crypto";
import type { ErrorFeedbackKey } from "../src/services/records";

export const codeTypes = ["ConfirmEmail", "ResetPassword", "UpdateEmail", "DeleteAccount"] as const;
export type CodeType = (typeof codeTypes)[number];

interface MailedCode {
  email: string;
  type: CodeType;
  code: string;
  expiresAt: number;
}

const usualLifetime = 600_000;

/** Codes that a real server would mail. A newer one replaces an older one of the same address and type. */
export class VerificationCodes {
  private codes: MailedCode[] = [];
  /** In milliseconds, if it isn't the usual one. */
  lifetime?: number;

  constructor(private readonly delivered: (email: string, code: string) => void = () => {}) {}

  mail(email: string, type: CodeType): void {
    this.drop(email, type);
    const code = String(randomInt(1_000_000)).padStart(6, "0");
    const expiresAt = Date.now() + (this.lifetime ?? usualLifetime);
    this.codes.unshift({ email, type, code, expiresAt });
    this.delivered(email, code);
  }

  /** The reason why a code is invalid, undefined if it is valid. It can still be used afterwards. */
  refusal(email: string, type: CodeType, code: string): ErrorFeedbackKey | undefined {
    const mailed = this.codes.find((entry) => entry.email === email && entry.type === type);
    if (mailed?.code !== code) return "InvalidVerificationCode";
    return mailed.expiresAt <= Date.now() ? "ExpiredVerificationCode" : undefined;
  }

  drop(email: string, type: CodeType): void {
    this.codes = this.codes.filter((entry) => entry.email !== email || entry.type !== type);
  }

  of(email: string | undefined): (Omit<MailedCode, "expiresAt"> & { expiresAt: string })[] {
    return this.codes
      .filter((entry) => email === undefined || entry.email === email)
      .map((entry) => ({ ...entry, expiresAt: new Date(entry.expiresAt).toISOString() }));
  }

  expire(email: string | undefined): void {
    for (const entry of this.codes)
      if (email === undefined || entry.email === email) entry.expiresAt = Date.now();
  }

  reset(): void {
    this.codes = [];
  }
}
