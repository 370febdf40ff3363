import { useFocusEffect } from "@react-navigation/native";
import { useCallback, useEffect, useRef } from "react";

/** Saves the new order when the user leaves the screen while sorting. */
export function useFinishWhenLeft(isSorting: boolean, finish: () => Promise<void>): void {
  const latest = useRef({ isSorting, finish });
  useEffect(() => {
    latest.current = { isSorting, finish };
  });
  useFocusEffect(
    useCallback(
      () => () => {
        if (latest.current.isSorting) void latest.current.finish();
      },
      [],
    ),
  );
}
