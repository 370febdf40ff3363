import type { TextStyle } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";

interface ModeTextProps {
  /** Part of the base size, above which it never grows: two of these stand beside each other. */
  size: number;
  style: TextStyle;
  numberOfLines?: number;
  children: string;
}

export function ModeText({ size, style, numberOfLines, children }: ModeTextProps) {
  return (
    <AppTextBoldSecondary
      fontSizeMultiplier={size}
      maxFontSizeMultiplier={1}
      allowFontScaling={false}
      numberOfLines={numberOfLines}
      adjustsFontSizeToFit={numberOfLines === 1}
      style={style}
    >
      {children}
    </AppTextBoldSecondary>
  );
}
