import type { View } from "react-native";

export type AccessibilitySettings = {
  boldText: boolean;
  reduceMotion: boolean;
  screenReader: boolean;
};

export type Accessibility = {
  /** All false until the device has answered. */
  current(): AccessibilitySettings;
  /** Reads the settings from the device again. */
  refresh(): Promise<AccessibilitySettings>;
  /** Reports every change, including the device's first answer if a setting is on. */
  subscribe(listener: (settings: AccessibilitySettings) => void): () => void;
  /** Moves the screen reader to this view. Does nothing in browsers. */
  readFrom(view: View | null): void;
  /**
   * Has the text read out: at once when urgent, otherwise after the current announcement. Browsers read live regions.
   */
  announce(text: string, isUrgent: boolean): void;
};
