import { NavigationContext } from "@react-navigation/native";
import { use, useEffect } from "react";

/**
 * Calls `leave` when the screen loses the focus and when the component unmounts. In sheets, which are outside all
 * screens, only then.
 */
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
