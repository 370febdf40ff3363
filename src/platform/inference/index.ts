import { requireOptionalNativeModule } from "expo";
import type { Inference } from "./types";

/** null when the app was built without the native module. */
export const inference: Inference | null =
  requireOptionalNativeModule<Inference>("LinguisticInference");
