import { createContext, use } from "react";

/**
 * Whether the saved phrases have been read. They are the largest part of the saved state, and read after the first screen.
 */
export const SavedPhrasesContext = createContext(true);

/** While false, a language that seems to have no phrases may still have some on the device. */
export const useAreSavedPhrasesRead = (): boolean => use(SavedPhrasesContext);
