import type { AccessibilityPropsIOS, TextStyle } from "react-native";

const rightToLeft = /^(ar|ckb|dv|fa|he|iw|prs|ps|sd|ug|ur|yi)\b|-(Arab|Hebr|Syrc|Thaa)\b/;

/** What tells the screen reader its voice. */
export const languageProps = (language: string): AccessibilityPropsIOS => ({
  accessibilityLanguage: language,
});

/** Without it a line that begins with a foreign word would run the wrong way. */
export const languageStyle = (language: string): TextStyle => ({
  writingDirection: rightToLeft.test(language) ? "rtl" : "ltr",
});
