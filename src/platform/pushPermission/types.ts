export type PushPermissionState = "granted" | "denied" | "undetermined" | "unavailable";

export type PushPermission = {
  current(): Promise<PushPermissionState>;
  /** Shows the system's question if it may still be asked. */
  request(): Promise<PushPermissionState>;
};
