import { StackActions } from "@react-navigation/native";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";

/**
 * Leads to the first sign-in step: back to it when it lies below, else in place of this screen. A screen that
 * sends its visitors on must not stay on the way back.
 */
export function toLogin(navigation: AppNavigation, email?: string): void {
  const params = { email };
  if (navigation.getState().routes.some(({ name }) => name === Routes.Login))
    navigation.dispatch(StackActions.popTo(Routes.Login, params));
  else navigation.dispatch(StackActions.replace(Routes.Login, params));
}
