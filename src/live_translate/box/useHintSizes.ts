import { useMediaQueries } from "#/design/text/useMediaQueries";

const size = (fontSizeMultiplier: number, maxFontSizeMultiplier: number) => ({
  fontSizeMultiplier,
  maxFontSizeMultiplier,
});
const sizes = {
  usual: { hint: size(19 / 15, 1.6), warning: size(14 / 15, 1.4) },
  low: { hint: size(1, 1.15), warning: size(11 / 15, 0.9) },
  tiny: { hint: size(1, 1), warning: size(11 / 15, 11 / 15) },
};

/** Text sizes of an empty box, small enough for both boxes to fit on the screen. */
export function useHintSizes() {
  const { height, isTinyScreen } = useMediaQueries();
  if (height >= 700) return sizes.usual;
  return isTinyScreen ? sizes.tiny : sizes.low;
}
