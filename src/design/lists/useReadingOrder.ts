import type { RefObject } from "react";
import type { View } from "react-native";

/** Phones read a list from top to bottom by themselves. */
export function useReadingOrder(_list: RefObject<View | null>): void {}
