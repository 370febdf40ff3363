import type { TextStyle } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";

interface ModeTextProps {
  /** Factor of the base text size. The text never grows beyond that size, since two labels must fit side by side. */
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
