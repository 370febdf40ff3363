import type { OfflineModel } from "#/offline/catalogue/offlineModel";

/** Whether a pipeline can run on the device now. */
export interface AvailabilityResult {
  available: boolean;
  /** The required models that aren't installed, in catalogue order. */
  missing: OfflineModel[];
  /** A code such as "offline_modelsRequired". */
  reason?: string;
  /** Set if a model doesn't support the chosen languages. */
  unsupported?: {
    /** The model's name. */
    model: string;
    /** Culture codes. */
    languages: string[];
    /** The model is only needed for speech output. */
    speechOutput: boolean;
  };
}
