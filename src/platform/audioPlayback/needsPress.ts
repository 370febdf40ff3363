/** Whether the browser refused to play because the user hasn't touched the page yet, which is no failure. */
export const needsPress = (error: unknown): boolean =>
  error instanceof Error && error.name === "NotAllowedError";
