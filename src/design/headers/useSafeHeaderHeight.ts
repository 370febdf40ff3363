import { HeaderHeightContext } from "@react-navigation/elements";
import { useContext } from "react";

/** Height of the stack header above the view; 0 outside stack screens. */
export function useSafeHeaderHeight(): number {
  return useContext(HeaderHeightContext) ?? 0;
}
