import { useEffect, useSyncExternalStore } from "react";

let shownHeight = 0;
const listeners = new Set<() => void>();

function setShownHeight(height: number): void {
  if (height === shownHeight) return;
  shownHeight = height;
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** For the tab bar alone: tells what it takes of the window's lower end, 0 while it is out of sight. */
export function useTellShownTabBar(height: number): void {
  useEffect(() => {
    setShownHeight(height);
    return () => setShownHeight(0);
  }, [height]);
}

/** For what lies over all screens: how much of the window's lower end belongs to a tab bar just now. */
export function useShownTabBarHeight(): number {
  return useSyncExternalStore(subscribe, () => shownHeight);
}
