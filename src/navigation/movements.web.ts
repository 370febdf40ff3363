/**
 * The phone app in the browser. Nothing grows on its way in: lists there measure themselves as they are
 * seen, and those of a screen that grows would stay too narrow.
 */
export const movements = { over: "fade_from_bottom", next: "slide_from_right" } as const;
