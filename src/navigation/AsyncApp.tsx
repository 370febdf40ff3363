import { useEffect } from "react";
import { GlobalRoutes } from "#/routes/routes";
import { mainRouter } from "./mainRouter";
import { rootScreens } from "./rootScreens";
import { StackOfScreens } from "./StackOfScreens";
import { useTransitions } from "./transitions";
import { useAppStateHandling } from "./useAppStateHandling";
import { forgetWantedAddress } from "./wantedAddress";

/** The main application: the tabs, and the screens that lie over them. */
export function AsyncApp() {
  useAppStateHandling();
  useEffect(forgetWantedAddress, []);
  const transitions = useTransitions();
  return (
    <StackOfScreens
      screens={rootScreens}
      initialRouteName={GlobalRoutes.Tabs}
      router={mainRouter}
      getOptions={(name) => transitions[rootScreens[name]?.transition ?? "stack"]}
    />
  );
}
