interface ImageSize {
  width: number;
  height: number;
}

/** Scales down evenly until both bounds hold, never up. A bound of 0 is none. */
export function rescale(
  { width, height }: ImageSize,
  maxWidth: number,
  maxHeight: number,
): ImageSize {
  const ratio = Math.min(maxWidth ? maxWidth / width : 1, maxHeight ? maxHeight / height : 1, 1);
  return { width: width * ratio, height: height * ratio };
}
