import type { RefObject } from "react";
import type { View } from "react-native";

/** What a button tells while it is busy and ignores presses. It isn't disabled: it would lose the focus. */
export const useBusyState = (_button: RefObject<View | null>, isBusy: boolean) =>
  isBusy ? { "aria-busy": true, "aria-disabled": true } : undefined;
