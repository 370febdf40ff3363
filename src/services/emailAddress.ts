/** The form in which addresses are compared and sent. */
export const normalizeEmail = (email: string): string => email.trim().toLowerCase();

/** Expects a normalized address. */
export function isValidEmail(email?: string | null): boolean {
  return !!email && /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email);
}
