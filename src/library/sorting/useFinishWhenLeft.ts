import { useFocusEffect } from "@react-navigation/native";
import { useCallback, useEffect, useRef } from "react";

/** Whoever leaves in the middle of sorting has done so far what is to be kept. */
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
