import { createContext, useContext } from "react";

export interface TabBarTransition {
  /** Resolves when the tab bar is out of sight. */
  hideTabBarBeforeNavigation: () => Promise<void>;
  showTabBar: () => void;
  /** Lets the tab bar step aside for the keyboard until the returned function is called. */
  prepareForKeyboard: () => () => void;
}

/** Screens outside the tabs have no tab bar to move. */
export const TabBarTransitionContext = createContext<TabBarTransition>({
  hideTabBarBeforeNavigation: () => Promise.resolve(),
  showTabBar: () => {},
  prepareForKeyboard: () => () => {},
});

export function useTabBarTransition(): TabBarTransition {
  return useContext(TabBarTransitionContext);
}
