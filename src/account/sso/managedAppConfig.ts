import { managedConfiguration } from "#/platform/managedConfiguration";

export type ManagedAppConfig = Readonly<Record<string, unknown>>;

/** What the organization's device management set for the app; empty on any other device. */
export async function getManagedAppConfig(): Promise<ManagedAppConfig> {
  try {
    const config = await managedConfiguration.read();
    const isFlatRecord = typeof config === "object" && config !== null && !Array.isArray(config);
    return isFlatRecord ? (config as ManagedAppConfig) : {};
  } catch {
    return {};
  }
}

export function getManagedConfigString(value: unknown): string | undefined {
  return typeof value === "string" ? value : undefined;
}

/** Management systems write flags as booleans, numbers or texts. */
export function isManagedConfigTrue(value: unknown): boolean {
  if (typeof value === "string") return ["true", "1"].includes(value.trim().toLowerCase());
  return value === true || value === 1;
}
