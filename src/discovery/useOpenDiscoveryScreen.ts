import { StackActions, useNavigation } from "@react-navigation/native";
import { useCallback } from "react";
import { openInTab } from "#/routes/openInTab";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { Tabs, type TabScreens } from "#/routes/routes";

type Given<Name extends TabScreens["TabSearch"]> = undefined extends RouteParams[Name]
  ? [params?: RouteParams[Name]]
  : [params: RouteParams[Name]];

/**
 * Opens a screen on top of the current one, or in the tab of the verified phrases if the current one
 * is over the tabs. Ignores the second of two quick presses.
 */
export function useOpenDiscoveryScreen() {
  const navigation = useNavigation<AppNavigation>();
  return useCallback(
    <Name extends TabScreens["TabSearch"]>(screen: Name, ...[params]: Given<Name>) => {
      if (!navigation.isFocused()) return;
      if (navigation.getState().routeNames.includes(screen))
        navigation.dispatch(StackActions.push(screen, params));
      else openInTab(navigation, Tabs.TabSearch, screen, ...([params] as Given<Name>));
    },
    [navigation],
  );
}
