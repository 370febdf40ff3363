import { expoModule } from "../machine/modules";

/** The small models of local builds, as in the browser, with the same calls and errors as the native module. */
expoModule("LinguisticInference", () => {
  const { createStandInEngine } =
    require("../../src/platform/inference/standIn/engine") as typeof import("../../src/platform/inference/standIn/engine");
  return createStandInEngine();
});
