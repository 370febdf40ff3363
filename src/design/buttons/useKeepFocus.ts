import type { RefObject } from "react";
import type { View } from "react-native";

/** Phones leave the focus where it is. */
export function useKeepFocus(_button: RefObject<View | null>, _isBusy: boolean): void {}
