import type { TextStyle } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";

interface ModeTextProps {
  /** Part of the base size, above which it never grows: two of these stand beside each other. */
  size: number;
  style: TextStyle;
  children: string;
}

export function ModeText({ size, style, children }: ModeTextProps) {
  return (
    <AppTextBoldSecondary
      fontSizeMultiplier={size}
      maxFontSizeMultiplier={1}
      allowFontScaling={false}
      style={style}
    >
      {children}
    </AppTextBoldSecondary>
  );
}
