export type AppStateName = "active" | "inactive" | "background";

export type AppState = {
  current(): AppStateName;
  subscribe(listener: (state: AppStateName) => void): () => void;
  /** The last event that is certain to come before the system ends the app: save unsaved data here. */
  onHidden(listener: () => void): () => void;
};
