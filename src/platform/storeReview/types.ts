/** Both resolve with whether the system did it, and never reject. */
export type StoreReview = {
  requestInAppReview(): Promise<boolean>;
  openStoreListing(): Promise<boolean>;
};
