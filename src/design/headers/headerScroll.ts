import { NavigationRouteContext } from "@react-navigation/native";
import { useContext, useEffect, useMemo, useSyncExternalStore } from "react";
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from "react-native";
import { Listeners } from "#/platform/Listeners";
import type { StackHeaderOptions } from "./StackHeaderOptions";
import { getTitleOpacity, type Scrolled } from "./titleOpacity";

/**
 * The scroll state of each screen, by its route's key. As a screen option it would redraw the whole screen while it
 * scrolls.
 */
const screens = new Map<string, Scrolled>();
const headers = new Listeners();

function tell(key: string, news: Partial<Scrolled>): void {
  screens.set(key, { offset: 0, ...screens.get(key), ...news });
  headers.tell();
}

/** How many components of a screen report its scroll state. It is removed with the last of them. */
const tellers = new Map<string, number>();

function beginTelling(key: string) {
  tellers.set(key, (tellers.get(key) ?? 0) + 1);
  return () => {
    const others = (tellers.get(key) ?? 1) - 1;
    tellers.set(key, others);
    if (others > 0) return;
    tellers.delete(key);
    screens.delete(key);
    headers.tell();
  };
}

/** For the header: redraws its title only, and only where the fade takes a step. */
export function useTitleOpacity(routeKey: string, options: StackHeaderOptions): number {
  return useSyncExternalStore(headers.add, () => getTitleOpacity(options, screens.get(routeKey)));
}

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

interface HeaderScroll {
  /** For the `onScroll` of whatever scrolls the screen. */
  onScroll: (event: ScrollEvent) => void;
  /** For the `onLayout` of a large title block: the header's title is there in full once that has gone. */
  onTitleLayout: (event: LayoutChangeEvent) => void;
}

/** Lets the header's title fade in while the screen's own one scrolls away. Without a header nothing happens. */
export function useHeaderScroll(): HeaderScroll {
  const key = useContext(NavigationRouteContext)?.key;
  useEffect(() => (key === undefined ? undefined : beginTelling(key)), [key]);
  return useMemo(() => {
    const tellHere = (news: Partial<Scrolled>) => void (key !== undefined && tell(key, news));
    return {
      onScroll: ({ nativeEvent }) => tellHere({ offset: nativeEvent.contentOffset.y }),
      onTitleLayout: ({ nativeEvent }) => tellHere({ titleHeight: nativeEvent.layout.height }),
    };
  }, [key]);
}
