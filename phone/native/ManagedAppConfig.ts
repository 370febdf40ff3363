import { expoModule } from "../machine/modules";
import { kept } from "../machine/phone";

/** The app's settings from an organization's device management. */
export const management = kept("management", () => ({ config: {} as Record<string, unknown> }));

expoModule("ManagedAppConfig", () => ({ getConfig: async () => ({ ...management.config }) }));
