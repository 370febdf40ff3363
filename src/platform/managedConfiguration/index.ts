import { requireOptionalNativeModule } from "expo";
import type { ManagedConfiguration } from "./types";

const managedAppConfig = requireOptionalNativeModule<{ getConfig?(): Promise<unknown> }>(
  "ManagedAppConfig",
);

export const managedConfiguration = {
  read: async () => (await managedAppConfig?.getConfig?.()) ?? {},
} satisfies ManagedConfiguration;
