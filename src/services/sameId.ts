import type { Id } from "./records";

/** For an id that may come from an address, where each is a text. Elsewhere the same ids are equal. */
export const sameId = (id: Id, given: Id | undefined): boolean => String(id) === String(given);
