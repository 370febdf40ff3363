/** Addresses are compared and sent in this form. */
export const normalizeEmail = (email: string): string => email.trim().toLowerCase();

/** Takes the address as it is: callers normalize it first. */
export function isValidEmail(email?: string | null): boolean {
  return !!email && /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email);
}
