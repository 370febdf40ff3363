/** For decorations that repeat what a screen reader already gets elsewhere. */
export const hiddenFromScreenreadersProps = {
  "aria-hidden": true,
  accessibilityElementsHidden: true,
  importantForAccessibility: "no-hide-descendants",
} as const;
