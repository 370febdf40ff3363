/** Sends messages to the browser's other tabs of the app, which share the storage. Does nothing on phones. */
export type OtherTabs = {
  tell(message: unknown): void;
  subscribe(listener: (message: unknown) => void): () => void;
};
