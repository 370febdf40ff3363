import { selectTextScaleMultiplier } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { atomTypography } from "#/design/tokens/atomTypography";
import { useMediaQueries } from "./useMediaQueries";

interface ScaledFontSize {
  fontSize: number;
  lineHeight: number;
  textScaleMultiplier: number;
}

/** The cap bounds the user's factor and the multiplier together. */
function scaleFontSize(
  isTablet: boolean,
  textScaleMultiplier: number,
  fontSizeMultiplier?: number,
  maxFontSizeMultiplier?: number | null,
): ScaledFontSize {
  const base = isTablet ? 18 : 15;
  const wanted = textScaleMultiplier * (fontSizeMultiplier || 1);
  const fontSize =
    base * (maxFontSizeMultiplier ? Math.min(wanted, maxFontSizeMultiplier) : wanted);
  return {
    fontSize,
    lineHeight: fontSize * atomTypography.lineHeightMultiplier,
    textScaleMultiplier,
  };
}

export function useScaledFontSize(
  fontSizeMultiplier?: number,
  maxFontSizeMultiplier?: number | null,
): ScaledFontSize {
  const { isTablet } = useMediaQueries();
  const textScaleMultiplier = useAppSelector(selectTextScaleMultiplier);
  return scaleFontSize(isTablet, textScaleMultiplier, fontSizeMultiplier, maxFontSizeMultiplier);
}
