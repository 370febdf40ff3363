import { createContext } from "react";

/** Bounds the size of all text inside, where it names no bound of its own. */
export const TextSizeLimit = createContext<number | undefined>(undefined);
