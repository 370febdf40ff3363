import type { BottomTabBarProps } from "@react-navigation/bottom-tabs";
import { useIsFocused } from "@react-navigation/native";
import { useImperativeHandle, type Ref } from "react";
import { Animated, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useTellShownTabBar } from "#/design/tabbar/shownTabBar";
import { useTabBarHeight } from "#/design/tabbar/useTabBarHeight";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { isWebBuild } from "#/platform/target";
import { TabButton } from "./TabButton";
import { useTabBarMovement, type TabBarHandle } from "./useTabBarMovement";

type AnimatedTabBarProps = Pick<BottomTabBarProps, "state" | "descriptors" | "navigation"> & {
  ref?: Ref<TabBarHandle>;
};

export function AnimatedTabBar({ state, descriptors, navigation, ref }: AnimatedTabBarProps) {
  const focusedKey = state.routes[state.index]?.key ?? "";
  const barStyle = StyleSheet.flatten(descriptors[focusedKey]?.options.tabBarStyle);
  const movement = useTabBarMovement(
    typeof barStyle === "object" && "display" in barStyle && barStyle.display === "none",
  );
  const { handle, shown, isDrawn, isTransparent, isOutOfReach } = movement;
  useImperativeHandle(ref, () => handle, [handle]);

  const height = useTabBarHeight();
  const isOnTop = useIsFocused();
  useTellShownTabBar(isOnTop && isDrawn && !isOutOfReach ? height : 0);
  const { bottom } = useSafeAreaInsets();
  const { isTablet, isLowScreen } = useMediaQueries();
  const air = !isLowScreen && (isTablet || isWebBuild) ? 20 : 0;
  const moving = {
    height: Animated.multiply(shown, height),
    opacity: isTransparent ? 0 : shown,
  };

  if (!isDrawn) return null;
  return (
    <Animated.View
      {...(isOutOfReach && hiddenFromScreenreadersProps)}
      style={[styles.bar, { pointerEvents: isOutOfReach ? "none" : "auto" }, moving]}
    >
      <View role="navigation" style={[styles.line, { height, paddingBottom: bottom + air }]}>
        {state.routes.map((route) => {
          const isFocused = route.key === focusedKey;
          return (
            <TabButton
              key={route.key}
              name={route.name}
              options={descriptors[route.key]?.options ?? {}}
              isFocused={isFocused}
              onPress={() => {
                const { defaultPrevented } = navigation.emit({
                  type: "tabPress",
                  target: route.key,
                  canPreventDefault: true,
                });
                // Without params, so that the tab shows what it showed last, not what it was once opened with.
                if (!isFocused && !defaultPrevented) navigation.navigate(route.name);
              }}
            />
          );
        })}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  bar: {
    backgroundColor: atomColors.N10White,
    boxShadow: "0 0 12px rgba(0, 0, 0, 0.12)",
    overflow: "hidden",
    // Above the screens, so that its shadow falls on them.
    zIndex: 1,
  },
  line: { flexDirection: "row" },
});
