import type { RefObject } from "react";
import type { View } from "react-native";

/** Phones have no focus that could act on what can't be touched. */
export function useInert(_view: RefObject<View | null>, _isInert: boolean): void {}
export function useInertSiblings(_view: RefObject<View | null>, _enabled: boolean): void {}
