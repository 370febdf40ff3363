import { Platform } from "react-native";

/** For decorations that repeat what a screen reader already gets elsewhere. */
export const hiddenFromScreenreadersProps = {
  "aria-hidden": true,
  // Browsers know the first alone, and drawings would hand the others on to them.
  ...(Platform.OS !== "web" && {
    accessibilityElementsHidden: true,
    importantForAccessibility: "no-hide-descendants" as const,
  }),
};
