export type AppStateName = "active" | "inactive" | "background";

export type AppState = {
  current(): AppStateName;
  subscribe(listener: (state: AppStateName) => void): () => void;
  /** The last sure moment before the app may end: what is unsaved must be saved here. */
  onHidden(listener: () => void): () => void;
};
