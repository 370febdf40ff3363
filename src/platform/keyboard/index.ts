import { requireOptionalNativeModule } from "expo";
import { findNodeHandle, Keyboard as NativeKeyboard } from "react-native";
import type { Keyboard } from "./types";

const localeInput = requireOptionalNativeModule<{
  setLocale?(locale: string, inputTag: number): void;
}>("LocaleTextInput");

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
    if (inputTag) localeInput.setLocale?.(locale, inputTag);
  },
} satisfies Keyboard;
