import { NavigationContext } from "@react-navigation/native";
import { use, useEffect } from "react";

/** Calls `leave` when the screen loses the focus and when the view goes. Sheets stand outside all screens. */
export function useWhenLeft(leave: () => void): void {
  const navigation = use(NavigationContext);
  useEffect(() => {
    const stopListening = navigation?.addListener("blur", leave);
    return () => {
      stopListening?.();
      leave();
    };
  }, [navigation, leave]);
}
