import { useEffect } from "react";
import { useWatched, Watched } from "#/platform/Watched";

const shownHeight = new Watched(0);

/** For the tab bar alone: tells what it takes of the window's lower end, 0 while it is out of sight. */
export function useTellShownTabBar(height: number): void {
  useEffect(() => {
    shownHeight.set(height);
    return () => shownHeight.set(0);
  }, [height]);
}

/** For what lies over all screens: how much of the window's lower end belongs to a tab bar just now. */
export function useShownTabBarHeight(): number {
  return useWatched(shownHeight);
}
