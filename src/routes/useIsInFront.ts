import { NavigationContext } from "@react-navigation/native";
import { use, useCallback } from "react";

/**
 * Gives the way to ask whether the screen is the one in use. One that is covered must not begin to speak or
 * take the focus by itself. Sheets stand outside all screens.
 */
export function useIsInFront(): () => boolean {
  const navigation = use(NavigationContext);
  return useCallback(() => navigation?.isFocused() ?? true, [navigation]);
}
