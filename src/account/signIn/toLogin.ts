import { returnTo } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";

/** Leads to the first sign-in step. A screen that sends its visitors on must not stay on the way back. */
export function toLogin(navigation: AppNavigation, email?: string): void {
  returnTo(navigation, Routes.Login, { email });
}
