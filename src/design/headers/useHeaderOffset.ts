import { useNavigation } from "@react-navigation/native";
import { useCallback, useRef } from "react";
import type { NativeScrollEvent, NativeSyntheticEvent } from "react-native";
import { headerVariables } from "#/design/tokens/sizes";
import type { AppNavigation } from "#/routes/params";

/** For `onScroll`: the header fades its title in while the big one scrolls away. Beyond that, offsets change nothing. */
export function useHeaderOffset() {
  const navigation = useNavigation<AppNavigation>();
  const told = useRef(0);
  return useCallback(
    ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      const scrollOffset = Math.max(
        0,
        Math.min(nativeEvent.contentOffset.y, headerVariables.scrollOffsetForFullTitleOpacity),
      );
      if (scrollOffset === told.current) return;
      told.current = scrollOffset;
      navigation.setOptions({ scrollOffset } as Parameters<AppNavigation["setOptions"]>[0]);
    },
    [navigation],
  );
}
