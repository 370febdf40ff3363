import { NavigationContext } from "@react-navigation/native";
import { useCallback, useContext, useRef } from "react";
import type { NativeScrollEvent, NativeSyntheticEvent } from "react-native";
import { headerVariables } from "#/design/tokens/sizes";

/** For `onScroll`: the header fades its title in while the big one scrolls away. Beyond that, offsets change nothing. */
export function useHeaderOffset() {
  // Some pages also stand in front of all screens, where there is no header.
  const navigation = useContext(NavigationContext);
  const told = useRef(0);
  return useCallback(
    ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      const scrollOffset = Math.max(
        0,
        Math.min(nativeEvent.contentOffset.y, headerVariables.scrollOffsetForFullTitleOpacity),
      );
      if (scrollOffset === told.current) return;
      told.current = scrollOffset;
      navigation?.setOptions({ scrollOffset });
    },
    [navigation],
  );
}
