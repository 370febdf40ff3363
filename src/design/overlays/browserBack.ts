/** Phones have a back key, or a gesture, of their own. */
export {};
