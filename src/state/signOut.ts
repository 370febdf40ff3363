import { createAction } from "@reduxjs/toolkit";
import type { AppTextKey } from "#/texts/AppTextKey";

/**
 * Ends the session, for the given reason where there is one: every section that belongs to the account empties
 * itself on this action.
 */
export const signOut = createAction<AppTextKey | undefined>("auth/signOut");

/** Also deletes the records that a sign-out keeps for the user's return. */
export const accountDeleted = createAction("auth/accountDeleted");
