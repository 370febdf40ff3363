import { createAction } from "@reduxjs/toolkit";
import type { AppTextKey } from "#/texts/AppTextKey";

/**
 * Ends the session, for the given reason where there is one: every section that belongs to the account empties
 * itself on this action.
 */
export const signOut = createAction<AppTextKey | undefined>("auth/signOut");

/** The account is gone for good. What would otherwise wait on the device for its user's return goes with it. */
export const accountDeleted = createAction("auth/accountDeleted");
