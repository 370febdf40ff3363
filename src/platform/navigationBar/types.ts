/** The system's bar at the lower edge of Android phones. Does nothing on other systems. */
export type NavigationBar = {
  setAndroidNavigationBarColor(color: string, isLight?: boolean): void;
  resetAndroidNavigationBarColor(): void;
};
