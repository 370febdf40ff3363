import { expoModule } from "../machine/modules";

/** The small models of local builds, which the browser runs too: the same calls and the same failures. */
expoModule("LinguisticInference", () => {
  const { createStandInEngine } =
    require("../../src/platform/inference/standIn/engine") as typeof import("../../src/platform/inference/standIn/engine");
  return createStandInEngine();
});
