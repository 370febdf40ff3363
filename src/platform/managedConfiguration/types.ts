/** What the organization's device management set for the app; empty on a device that isn't managed. */
export type ManagedConfiguration = { read(): Promise<unknown> };
