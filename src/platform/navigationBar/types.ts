/** The system's own bar at the lower edge of Android phones. Where there is none, nothing happens. */
export type NavigationBar = {
  setAndroidNavigationBarColor(color: string, isLight?: boolean): void;
  resetAndroidNavigationBarColor(): void;
};
