import { returnTo } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";

/** Returns to the first sign-in step, without leaving the current screen on the way back. */
export function toLogin(navigation: AppNavigation, email?: string): void {
  returnTo(navigation, Routes.Login, { email });
}
