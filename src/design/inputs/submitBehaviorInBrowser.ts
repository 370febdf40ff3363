import type { TextInputProps } from "react-native";

/** React Native's web layer knows only the older property, and else takes the focus from a field that was submitted. */
export const submitBehaviorInBrowser = ({ submitBehavior }: TextInputProps) =>
  submitBehavior && submitBehavior !== "newline"
    ? { blurOnSubmit: submitBehavior === "blurAndSubmit" }
    : undefined;
