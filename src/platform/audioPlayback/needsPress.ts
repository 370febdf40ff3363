/** Browsers let a page play by itself only after its user has touched it. That is no failure. */
export const needsPress = (error: unknown): boolean =>
  error instanceof Error && error.name === "NotAllowedError";
