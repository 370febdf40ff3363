import type { Id } from "./records";

/** Compares ids if one of them comes from the address bar, where all ids are texts. */
export const sameId = (id: Id, given: Id | undefined): boolean => String(id) === String(given);
