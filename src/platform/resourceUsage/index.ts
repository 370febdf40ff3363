import { requireOptionalNativeModule } from "expo";
import type { ResourceUsage } from "./types";

/** null where the app was built without it. */
export const resourceUsage: ResourceUsage | null =
  requireOptionalNativeModule<ResourceUsage>("LabResourceUsage");
