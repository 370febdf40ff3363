import { createAction } from "@reduxjs/toolkit";
import type { AppTextKey } from "#/texts/AppTextKey";

/**
 * Ends the session, for the given reason where there is one: every section that belongs to the account empties
 * itself on this action.
 */
export const signOut = createAction<AppTextKey | undefined>("auth/signOut");

/** Deletes what the device would otherwise keep for the user's return: the account no longer exists. */
export const accountDeleted = createAction("auth/accountDeleted");
