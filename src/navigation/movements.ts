/** How a screen comes over the tabs, and how the next one of something comes. */
export const movements = { over: "scale_from_center", next: "default" } as const;
