import { isWebBuild } from "#/platform/target";
import type { Inference } from "./types";

let engine: Promise<Inference> | undefined;

/** Loads the engine's code at the first use. After a failure the next use tries again. */
function load(): Promise<Inference> {
  engine ??= import("./standIn/engine").then(
    ({ createStandInEngine }) => createStandInEngine(),
    (error: unknown) => {
      engine = undefined;
      throw error;
    },
  );
  return engine;
}

const standIn: Inference = {
  runtimeVersion: 1,
  runtime: "litert",
  open: async (...opening) => (await load()).open(...opening),
  run: async (...request) => (await load()).run(...request),
  cancel: (...request) =>
    void load().then(
      ({ cancel }) => cancel(...request),
      () => {},
    ),
  close: async (handle) => (await load()).close(handle),
  bundledModelsPath: async () => (await load()).bundledModelsPath(),
};

/** Browsers can't run the real models, so the phone app uses the small ones of local builds there. */
export const inference: Inference | null = isWebBuild ? null : standIn;
