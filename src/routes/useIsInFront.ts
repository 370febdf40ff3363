import { NavigationContext } from "@react-navigation/native";
import { use, useCallback } from "react";

/**
 * Returns a function that tells whether the screen has the focus. A covered screen must not start to speak or take the
 * focus. Always true in sheets, which are outside all screens.
 */
export function useIsInFront(): () => boolean {
  const navigation = use(NavigationContext);
  return useCallback(() => navigation?.isFocused() ?? true, [navigation]);
}
