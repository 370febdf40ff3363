import {
  CommonActions,
  NavigationContainer,
  useNavigationContainerRef,
  type NavigationState,
} from "@react-navigation/native";
import { useEffect, useRef, type ReactNode } from "react";
import { Platform } from "react-native";
import {
  selectCurrentRouteParams,
  selectUserLocale,
  setCurrentRouteParams,
} from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { useBackPress } from "#/design/overlays/useBackPress";
import { page } from "#/platform/page";
import { isWebBuild } from "#/platform/target";
import type { RouteParams } from "#/routes/params";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import {
  getCurrentRouteLogInfo,
  type CurrentRouteLogInfo,
} from "#/services/telemetry/currentRoute";
import { FirebaseServices } from "#/services/telemetry/FirebaseServices";
import { sameData } from "#/texts/sameData";
import { linking } from "./linking";
import { navigationTheme } from "./navigationTheme";

/** The app's navigation container. Notes the current route in the store and reports it to analytics. */
export function AppNavigationContainer({ children }: { children: ReactNode }) {
  const container = useNavigationContainerRef<RouteParams>();
  const last = useRef<CurrentRouteLogInfo | undefined>(undefined);

  const remember = (info: CurrentRouteLogInfo) => {
    const { name, params } = info.currentRoute;
    last.current = info;
    getStore().dispatch(setCurrentRouteParams({ ...params, tab: name, name }));
  };

  const onReady = () => {
    const state = container.getRootState();
    if (state) remember(getCurrentRouteLogInfo(state));
  };

  const onStateChange = (state: NavigationState | undefined) => {
    if (!state) return;
    const before = last.current;
    const now = getCurrentRouteLogInfo(state);
    remember(now);
    if (!before) return;
    const { name } = now.currentRoute;
    if (name === before.currentRoute.name && sameData(now.paramsToLog, before.paramsToLog)) return;
    page.focusNewScreen();
    amplitudeLogger.logLocationChange(before.currentRoute.name, name, now.paramsToLog);
    void FirebaseServices.analytics.trackScreen(name, now.paramsToLog);
  };

  const userLocale = useAppSelector(selectUserLocale);
  useEffect(() => {
    if (userLocale) page.setLanguage(userLocale);
  }, [userLocale]);

  // Passes route params that were changed in the store on to the route, except those that this container wrote.
  useEffect(() => {
    let stored = selectCurrentRouteParams(getStore().getState());
    return getStore().subscribe(() => {
      const record = selectCurrentRouteParams(getStore().getState());
      if (record === stored) return;
      stored = record;
      const { tab: _tab, name: _name, ...params } = record ?? {};
      const current = last.current?.currentRoute.params;
      if (current && !sameData(params, current) && container.isReady())
        container.dispatch(CommonActions.setParams(params));
    });
  }, [container]);

  // Lets Escape go back when a browser runs the phone app. On phones the navigators handle the back button themselves.
  useBackPress(
    () => {
      if (!container.isReady() || !container.canGoBack()) return false;
      container.goBack();
      return true;
    },
    Platform.OS === "web" && !isWebBuild,
  );

  return (
    <NavigationContainer
      ref={container}
      theme={navigationTheme}
      linking={linking}
      documentTitle={{ enabled: false }}
      onReady={onReady}
      onStateChange={onStateChange}
    >
      {children}
    </NavigationContainer>
  );
}
