/** Low windows get narrower gaps and, since the pictures shrink first, titles of their own sizes. */
export function getLandingSizes(height: number, isTablet: boolean) {
  const isVeryShort = height < 700;
  const isShort = height < 760;
  const [titleFontSizeMultiplier, titleMaxFontSizeMultiplier] = isTablet
    ? [1.7, 1.9]
    : isVeryShort
      ? [1.65, 1.8]
      : isShort
        ? [1.85, 2]
        : [1.7, 1.9];
  return {
    slideGap: isVeryShort ? 10 : isShort ? 12 : 20,
    titleFontSizeMultiplier,
    titleMaxFontSizeMultiplier,
  };
}
