import { createBottomTabNavigator, type BottomTabBarProps } from "@react-navigation/bottom-tabs";
import { getFocusedRouteNameFromRoute, useNavigation } from "@react-navigation/native";
import { useEffect, useMemo, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { setHasEnteredApp } from "#/state/settingsSection";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { TabBarTransitionContext, type TabBarTransition } from "#/design/tabbar/TabBarTransition";
import { DashboardSideMenuContext } from "#/library/DashboardSideMenuContext";
import { selectShowLiveTranslateTab } from "#/live_translate/liveTranslateSection";
import { isWebBuild } from "#/platform/target";
import type { AppNavigation } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import { MainAppPushPermission } from "#/services/PushPermission";
import { LINGUISTIC_LAB_FLAG_KEY } from "#/services/remoteConfig";
import { useAppText } from "#/texts/appText";
import { selectArePackagesUnknown, selectEffectivePackageKeys } from "#/texts/packagesInForce";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { drawScene } from "../Scene";
import { preloadNextScreens, screens } from "../screens";
import { SideMenuWhenOpen } from "../sidemenu/SideMenuWhenOpen";
import { useSideMenu } from "../sidemenu/useSideMenu";
import type { MenuTarget } from "../sidemenu/useSideMenuItems";
import { AnimatedTabBar } from "./AnimatedTabBar";
import { AppNavigator } from "./AppNavigator";
import { LiveTranslateNavigator } from "./LiveTranslateNavigator";
import { SearchNavigator } from "./SearchNavigator";
import { tabIcons } from "./tabIcons";
import type { TabBarHandle } from "./useTabBarMovement";

const Tab = createBottomTabNavigator();

/** The new screen opens while the menu is still sliding out. */
const NAVIGATION_DELAY_MS = 80;

function useTabBarTransition() {
  const bar = useRef<TabBarHandle>(null);
  const transition = useMemo(
    (): TabBarTransition => ({
      hideTabBarBeforeNavigation: () => bar.current?.hide() ?? Promise.resolve(),
      showTabBar: () => bar.current?.show(),
      prepareForKeyboard: () => bar.current?.prepareForKeyboard() ?? (() => {}),
    }),
    [],
  );
  return { bar, transition };
}

/**
 * Notes that the user has reached the tabs. The next start then opens them with what is stored, without waiting for the
 * backend.
 */
function useEntry(): void {
  const dispatch = useAppDispatch();
  useEffect(() => void dispatch(setHasEnteredApp()), [dispatch]);
  useEffect(() => runAfterStartupCompletionInteractions(preloadNextScreens), []);
}

/** The signed-in app: the tabs, their bar, and the side menu over them. */
export function TabNavigator() {
  useEntry();
  const navigation = useNavigation<AppNavigation>();
  const menu = useSideMenu();
  const { isMenuVisible, openMenu, closeMenu } = menu;
  const { bar, transition } = useTabBarTransition();
  const channel = useMemo(
    () => ({ isMenuVisible, openMenu, closeMenu }),
    [isMenuVisible, openMenu, closeMenu],
  );

  const navigateFromMenu = (route: MenuTarget) => {
    closeMenu();
    if (isWebBuild) navigation.navigate(route);
    else setTimeout(() => navigation.navigate(route), NAVIGATION_DELAY_MS);
  };

  return (
    <DashboardSideMenuContext.Provider value={channel}>
      <TabBarTransitionContext.Provider value={transition}>
        <MainAppPushPermission />
        <View style={styles.frame}>
          <View
            // Otherwise React Native removes this plain view and adds it again for each opening of the menu, moving all
            // views inside.
            collapsable={false}
            style={styles.frame}
            importantForAccessibility={isMenuVisible ? "no-hide-descendants" : "auto"}
          >
            <TabsInForce
              onTabPress={closeMenu}
              tabBar={(props) => <AnimatedTabBar {...props} ref={bar} />}
            />
          </View>
          <SideMenuWhenOpen menu={menu} navigateFromMenu={navigateFromMenu} />
        </View>
      </TabBarTransitionContext.Provider>
    </DashboardSideMenuContext.Provider>
  );
}

interface TabsInForceProps {
  onTabPress: () => void;
  tabBar: (props: BottomTabBarProps) => React.ReactNode;
}

function TabsInForce({ onTabPress, tabBar }: TabsInForceProps) {
  const showLiveTranslate = useAppSelector(selectShowLiveTranslateTab);
  // Right after signing in the packages are still unknown. The tab is there nevertheless, so that the first tab is
  // always the same.
  const showSearch = useAppSelector(
    (state) => selectArePackagesUnknown(state) || selectEffectivePackageKeys(state).length > 0,
  );
  const isLabOn = useFeatureFlag({ flagKey: LINGUISTIC_LAB_FLAG_KEY });
  // If the lab is switched off while it is open, its tab stays until the user leaves it.
  const [isLabFocused, setIsLabFocused] = useState(false);
  const [firstTab] = useState(() => {
    if (showLiveTranslate) return Tabs.LiveTranslate;
    return showSearch ? Tabs.TabSearch : Tabs.TabHome;
  });
  const liveTranslate = useAppText("liveTranslate");
  const verifiedPhrases = useAppText("verifiedPhrases_tabTitle");
  const yourLibrary = useAppText("yourLibrary_tabTitle");

  return (
    <Tab.Navigator
      initialRouteName={firstTab}
      backBehavior="history"
      tabBar={tabBar}
      screenOptions={{ headerShown: false }}
      screenListeners={{ tabPress: onTabPress }}
      screenLayout={drawScene}
    >
      {showLiveTranslate && (
        <Tab.Screen
          name={Tabs.LiveTranslate}
          component={LiveTranslateNavigator}
          options={({ route }) => ({
            title: liveTranslate,
            tabBarIcon: tabIcons.microphone,
            tabBarStyle:
              getFocusedRouteNameFromRoute(route) === Routes.LiveTranslateHandsFreeOutput
                ? { display: "none" }
                : undefined,
          })}
        />
      )}
      {((!isWebBuild && isLabOn) || isLabFocused) && (
        <Tab.Screen
          name={Tabs.LinguisticLab}
          component={screens.LinguisticPipelineScreen}
          options={{ title: "Lab", tabBarIcon: tabIcons.rocket }}
          listeners={{
            focus: () => setIsLabFocused(true),
            blur: () => setIsLabFocused(false),
          }}
        />
      )}
      {showSearch && (
        <Tab.Screen
          name={Tabs.TabSearch}
          component={SearchNavigator}
          options={{ title: verifiedPhrases, tabBarIcon: tabIcons.shield }}
        />
      )}
      <Tab.Screen
        name={Tabs.TabHome}
        component={AppNavigator}
        options={{ title: yourLibrary, tabBarIcon: tabIcons.list }}
      />
    </Tab.Navigator>
  );
}

const styles = StyleSheet.create({ frame: { flex: 1 } });
