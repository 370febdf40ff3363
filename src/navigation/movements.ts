/** The animations of screens: `over` for those that open over the tabs, `next` for the next step of a task. */
export const movements = { over: "scale_from_center", next: "default" } as const;
