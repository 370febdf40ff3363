import type { AccessibilityPropsIOS, TextStyle } from "react-native";

/** The browser takes voice, letter forms, hyphens and the direction of writing from it. */
export const languageProps = (language: string) => ({ lang: language }) as AccessibilityPropsIOS;

export const languageStyle = (_language: string): TextStyle | undefined => undefined;
