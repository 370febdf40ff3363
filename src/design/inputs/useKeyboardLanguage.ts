import { type RefObject, useEffect } from "react";
import type { TextInput } from "react-native";
import { keyboard } from "#/platform/keyboard";

/** Tells the keyboard which language is going to be typed. */
export function useKeyboardLanguage(input: RefObject<TextInput | null>, locale?: string) {
  useEffect(() => {
    if (locale && input.current) keyboard.offerLanguage(locale, input.current);
  }, [input, locale]);
}
