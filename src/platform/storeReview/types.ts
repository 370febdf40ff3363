/** What is asked for resolves with whether the system did it, and never rejects. */
export type StoreReview = {
  /** An iPhone knows the app's page only where the build names it (`ios.appStoreUrl`). */
  hasStoreListing(): boolean;
  requestInAppReview(): Promise<boolean>;
  openStoreListing(): Promise<boolean>;
};
