import type { RefObject } from "react";
import type { View } from "react-native";
import { useCovering } from "./covering";

/** iPhones keep screen readers inside by `accessibilityViewIsModal`. Androids must be told what lies behind. */
export const useFocusInside = (_layer: RefObject<View | null>, enabled = true): void =>
  useCovering(enabled);
