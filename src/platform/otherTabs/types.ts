/** The app can be open in several tabs of a browser, which share what is stored. On phones nobody listens. */
export type OtherTabs = {
  tell(message: unknown): void;
  subscribe(listener: (message: unknown) => void): () => void;
};
