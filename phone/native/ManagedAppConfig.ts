import { expoModule } from "../machine/modules";
import { kept } from "../machine/phone";

/** What an organization's device management has set for the app. */
export const management = kept("management", () => ({ config: {} as Record<string, unknown> }));

expoModule("ManagedAppConfig", () => ({ getConfig: async () => ({ ...management.config }) }));
