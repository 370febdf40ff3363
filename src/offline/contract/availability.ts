import type { OfflineModel } from "#/offline/catalogue/offlineModel";

/** Whether a pipeline can run on the device now. */
export interface AvailabilityResult {
  available: boolean;
  /** Models that it needs and that aren't installed, in catalogue order. */
  missing: OfflineModel[];
  /** An offline_ code. */
  reason?: string;
  /** Where a model doesn't serve the chosen languages. */
  unsupported?: {
    /** The model's name. */
    model: string;
    /** Culture codes. */
    languages: string[];
    /** Without speech output it would work. */
    speechOutput: boolean;
  };
}
