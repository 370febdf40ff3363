import { createContext, use } from "react";

/** By far the longest part of the saved state, so it is read when the first screen stands. */
export const SavedPhrasesContext = createContext(true);

/** False while a language without phrases may still have some on the device. */
export const useAreSavedPhrasesRead = (): boolean => use(SavedPhrasesContext);
