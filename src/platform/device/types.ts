export type DeviceLocale = { languageTag: string; countryCode: string };

export type Device = {
  /** Empty in the web build until one was stored with `setUniqueId`. */
  uniqueId(): string;
  /** Only the web build can set its id. Returns whether it was stored. */
  setUniqueId(id: string): boolean;
  manufacturer(): string;
  model(): string;
  system(): string;
  systemVersion(): string;
  /** Most preferred first; empty in the web build, which goes by `preferredLocales`. */
  locales(): DeviceLocale[];
  /** What the user prefers, on phones and in browsers. */
  preferredLocales(): DeviceLocale[];
  appVersion(): string;
  isEmulator(): boolean;
};
