export type PushMessages = {
  /** The device's push token. Rejects if the build or the device can't receive messages. */
  address(): Promise<string>;
  /** Asks for permission if the system still allows that. Returns whether messages may be shown. */
  requestPermission(): Promise<boolean>;
};
