import { requireOptionalNativeModule } from "expo";
import type { Inference } from "./types";

/** null where the app was built without it. */
export const inference: Inference | null =
  requireOptionalNativeModule<Inference>("LinguisticInference");
