import { useLayoutEffect, useRef, useState } from "react";
import type { Text } from "react-native";
import { selectAccessibilityBold } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { AppTextSecondary } from "#/design/text/AppText";
import { longestPiece } from "#/design/text/longestPiece";
import { measureTextWidth } from "#/design/text/measureText";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { largestFit } from "./fitSearch";
import { getReadableLineHeight } from "./getFullscreenLineHeight";
import { SPARE_WIDTH, type LargestTextProps } from "./LargestTextProps";

/** The text as large as it fits. The browser lays it out at each size before anything is drawn. */
export function LargestText({
  text,
  language,
  startSize,
  smallestFit,
  columnWidth,
  availableHeight,
}: LargestTextProps) {
  const view = useRef<Text>(null);
  const bold = useAppSelector(selectAccessibilityBold);
  const [fit, setFit] = useState(smallestFit);

  useLayoutEffect(() => {
    const element = view.current as unknown as HTMLElement | null;
    if (!element || availableHeight <= 0) return;
    const { heavy800, roman400 } = atomTypography.weight;
    const font = { fontSize: 100, fontWeight: bold ? heavy800 : roman400 };
    const widthOf = (piece: string) => measureTextWidth(piece, font) ?? 0;
    const widest = widthOf(longestPiece(text, widthOf)) / font.fontSize;

    const best = largestFit(smallestFit, (factor) => {
      const fontSize = startSize * factor;
      if (widest * fontSize > columnWidth - SPARE_WIDTH) return false;
      element.style.fontSize = `${fontSize}px`;
      element.style.lineHeight = `${getReadableLineHeight(fontSize)}px`;
      return element.offsetHeight <= availableHeight + 1;
    });
    element.style.fontSize = `${startSize * best}px`;
    element.style.lineHeight = `${getReadableLineHeight(startSize * best)}px`;
    setFit(best);
  }, [text, startSize, smallestFit, columnWidth, availableHeight, bold]);

  const fontSize = startSize * fit;
  return (
    <AppTextSecondary
      ref={view}
      language={language}
      style={{
        color: atomColors.N100Black,
        opacity: availableHeight > 0 ? 1 : 0,
        fontSize,
        lineHeight: getReadableLineHeight(fontSize),
      }}
    >
      {text}
    </AppTextSecondary>
  );
}
