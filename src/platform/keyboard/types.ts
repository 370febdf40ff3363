import type { ScrollViewProps, TextInput } from "react-native";

type KeyboardListener = {
  onWillShow?: (height: number) => void;
  onDidShow?: (height: number) => void;
  onWillHide?: () => void;
  onDidHide?: () => void;
};

export type Keyboard = {
  isVisible(): boolean;
  /** Android and browsers tell only of what has happened: there the two "will" notices don't come. */
  subscribe(listener: KeyboardListener): () => void;
  dismiss(): void;
  /** Within a press: brings it up for a field that is only about to appear. Phones need no such help. */
  invite(): void;
  /** Properties of a list in which a finger that scrolls sends the keyboard away. */
  dismissedByDrag: Pick<ScrollViewProps, "keyboardDismissMode" | "onTouchMove">;
  /** Asks the keyboard to offer the language that is going to be typed. Only Android can. */
  offerLanguage(locale: string, input: TextInput): void;
};
