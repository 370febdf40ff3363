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
};
