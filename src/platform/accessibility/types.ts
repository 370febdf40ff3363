import type { View } from "react-native";

export type AccessibilitySettings = {
  boldText: boolean;
  reduceMotion: boolean;
  screenReader: boolean;
};

export type Accessibility = {
  /** All false until the device has answered. */
  current(): AccessibilitySettings;
  /** Asks the device afresh. */
  refresh(): Promise<AccessibilitySettings>;
  /** Tells every change, the first answer included when it differs from all false. */
  subscribe(listener: (settings: AccessibilitySettings) => void): () => void;
  /** Lets the screen reader go on from this view. In browsers it stays where it is. */
  readFrom(view: View | null): void;
  /** Has the text read out: at once when it is urgent, otherwise behind what is being read. Browsers read live regions. */
  announce(text: string, isUrgent: boolean): void;
};
