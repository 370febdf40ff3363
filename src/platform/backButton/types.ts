/**
 * Adds a handler for the back button. The newest one is called first; one that returns true stops the others. Returns a
 * function that removes the handler.
 */
export type OnBackPress = (handler: () => boolean) => () => void;
