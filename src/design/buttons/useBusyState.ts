import type { RefObject } from "react";
import type { View } from "react-native";

/** The accessibility props of a busy button. It isn't disabled, since it would lose the focus. */
export const useBusyState = (_button: RefObject<View | null>, isBusy: boolean) =>
  isBusy ? { "aria-busy": true, "aria-disabled": true } : undefined;
