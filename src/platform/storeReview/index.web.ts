/*
 * Answers every request with false, so callers need no case for browsers.
 */
import type { StoreReview } from "./types";

/** Browsers have no store. */
export const storeReview = {
  hasStoreListing: () => false,
  requestInAppReview: async () => false,
  openStoreListing: async () => false,
} satisfies StoreReview;
