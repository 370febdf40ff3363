/** Requests resolve with whether the system fulfilled them, and never reject. */
export type StoreReview = {
  /** An iPhone knows the app's page only where the build names it (`ios.appStoreUrl`). */
  hasStoreListing(): boolean;
  requestInAppReview(): Promise<boolean>;
  openStoreListing(): Promise<boolean>;
};
