/** Font sizes with their line heights: large type needs less air. */
const points = [
  [26, 35],
  [32, 39],
  [43, 51],
  [57, 68],
  [80, 95],
] as const;

export function getFullscreenLineHeight(fontSize: number): number {
  let [lowerSize, lowerHeight] = points[0] as readonly [number, number];
  if (fontSize <= lowerSize) return lowerHeight;
  for (const [size, height] of points) {
    if (fontSize <= size) {
      const share = (fontSize - lowerSize) / (size - lowerSize);
      return Math.round(lowerHeight + share * (height - lowerHeight));
    }
    [lowerSize, lowerHeight] = [size, height];
  }
  return Math.round(lowerHeight + ((fontSize - lowerSize) / 80) * 20);
}

/** Sizes that only an enlarged text reaches; their lines would run into each other. */
export function getReadableLineHeight(fontSize: number): number {
  const lineHeight = getFullscreenLineHeight(fontSize);
  return fontSize > 90 ? Math.max(lineHeight, Math.round(fontSize * 1.15)) : lineHeight;
}
