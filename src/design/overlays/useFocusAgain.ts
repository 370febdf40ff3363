import type { RefObject } from "react";
import type { View } from "react-native";

/** Phones do it by themselves. */
export const useFocusAgain = (_view: RefObject<View | null>, _isInReach: boolean): void => {};
