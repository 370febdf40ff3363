/**
 * For the phone app in a browser. Without scaling: lists measure themselves during the animation, and would stay too
 * narrow.
 */
export const movements = { over: "fade_from_bottom", next: "slide_from_right" } as const;
