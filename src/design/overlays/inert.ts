import type { RefObject } from "react";
import type { View } from "react-native";
import { useCovering } from "./covering";

/** Phones have no focus that could act on what can't be touched. */
export function useInert(_view: RefObject<View | null>, _isInert: boolean): void {}

/** Only a screen reader could. */
export const useInertSiblings = (_view: RefObject<View | null>, enabled: boolean): void =>
  useCovering(enabled);
