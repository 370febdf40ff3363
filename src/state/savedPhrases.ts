import { createContext, use } from "react";

/**
 * Whether the saved phrases have been read. As the longest part of the saved state they come after the first screen.
 */
export const SavedPhrasesContext = createContext(true);

/** While false, a language that seems to have no phrases may still have some on the device. */
export const useAreSavedPhrasesRead = (): boolean => use(SavedPhrasesContext);
