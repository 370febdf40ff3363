export type PushMessages = {
  /** Where messages for this device go. Rejects where the build or the device can't get any. */
  address(): Promise<string>;
  /** Shows the system's question if it may still be asked. Gives whether messages may be shown. */
  requestPermission(): Promise<boolean>;
};
