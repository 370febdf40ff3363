/**
 * Adds a handler for the back button; the newest one is asked first, and one that gives true ends the
 * press. Gives the way to take it away again.
 */
export type OnBackPress = (handler: () => boolean) => () => void;
