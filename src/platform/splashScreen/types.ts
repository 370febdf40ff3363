export type SplashScreen = {
  /** Keeps the picture shown at start until `hide`. Call it before the first view is drawn. */
  keep(): void;
  hide(): void;
};
