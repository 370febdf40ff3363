import { requireOptionalNativeModule } from "expo";
import { findNodeHandle, Keyboard as NativeKeyboard } from "react-native";
import type { Keyboard } from "./types";

const localeInput = requireOptionalNativeModule<{
  setLocale(locale: string, inputTag: number): Promise<void>;
}>("LocaleTextInput");

/** A new field appears on the screen a frame or two after JavaScript has created it. */
const MOUNTING_MS = 100;

export const keyboard = {
  isVisible: () => NativeKeyboard.isVisible(),
  subscribe: ({ onWillShow, onDidShow, onWillHide, onDidHide }) => {
    const subscriptions = [
      NativeKeyboard.addListener("keyboardWillShow", (event) =>
        onWillShow?.(event.endCoordinates.height),
      ),
      NativeKeyboard.addListener("keyboardDidShow", (event) =>
        onDidShow?.(event.endCoordinates.height),
      ),
      NativeKeyboard.addListener("keyboardWillHide", () => onWillHide?.()),
      NativeKeyboard.addListener("keyboardDidHide", () => onDidHide?.()),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  },
  dismiss: () => NativeKeyboard.dismiss(),
  invite: () => {},
  dismissedByDrag: { keyboardDismissMode: "on-drag" },
  offerLanguage: (locale, input) => {
    const inputTag = localeInput && findNodeHandle(input);
    if (!inputTag) return;
    // Rejects if the field is gone by then.
    setTimeout(() => localeInput.setLocale(locale, inputTag).catch(() => undefined), MOUNTING_MS);
  },
} satisfies Keyboard;
