import { requireOptionalNativeModule } from "expo";
import { useEffect, type RefObject } from "react";
import { findNodeHandle, type TextInput } from "react-native";
import { target } from "#/platform/target";

interface LocaleTextInputModule {
  setLocale(locale: string, viewTag: number): void;
}

const localeTextInput =
  target === "android"
    ? requireOptionalNativeModule<LocaleTextInputModule>("LocaleTextInput")
    : null;

/** Asks Android's keyboard to offer the language that is going to be typed. */
export function useKeyboardLanguage(input: RefObject<TextInput | null>, locale?: string) {
  useEffect(() => {
    const viewTag = locale && localeTextInput ? findNodeHandle(input.current) : null;
    if (locale && viewTag) localeTextInput?.setLocale(locale, viewTag);
  }, [input, locale]);
}
