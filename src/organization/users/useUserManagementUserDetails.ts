/*
 * Derives the user's text keys for the given clinic, then looks up both texts; `status` itself is
 * passed on untranslated.
 */
import type { Id, ManagedUser } from "#/services/records";
import { useAppText } from "#/texts/appText";
import { describeManagedUser } from "./managedUsers";

/** A user's role and status as texts. */
export function useUserManagementUserDetails(user: ManagedUser, clinicId: Id) {
  const { roleKey, status, statusKey } = describeManagedUser(user, clinicId);
  return { roleLabel: useAppText(roleKey), status, statusLabel: useAppText(statusKey) };
}
