import type { ScrollViewProps, TextInput } from "react-native";

type KeyboardListener = {
  onWillShow?: (height: number) => void;
  onDidShow?: (height: number) => void;
  onWillHide?: () => void;
  onDidHide?: () => void;
};

export type Keyboard = {
  isVisible(): boolean;
  /** Android and browsers don't send the two "will" events. */
  subscribe(listener: KeyboardListener): () => void;
  dismiss(): void;
  /** Opens the keyboard for a field that is about to appear. Call it while handling a press. Does nothing on phones. */
  invite(): void;
  /** Properties of a list that hides the keyboard when the user scrolls by touch. */
  dismissedByDrag: Pick<ScrollViewProps, "keyboardDismissMode" | "onTouchMove">;
  /** Asks the keyboard to offer the language that is going to be typed. Only Android can. */
  offerLanguage(locale: string, input: TextInput): void;
};
