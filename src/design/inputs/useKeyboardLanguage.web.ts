import type { RefObject } from "react";
import type { TextInput } from "react-native";

/** Browsers choose the keyboard's language themselves. */
export function useKeyboardLanguage(_input: RefObject<TextInput | null>, _locale?: string) {}
