import { requireOptionalNativeModule } from "expo";
import type { ResourceUsage } from "./types";

/** null when the app was built without the native module. */
export const resourceUsage: ResourceUsage | null =
  requireOptionalNativeModule<ResourceUsage>("LabResourceUsage");
