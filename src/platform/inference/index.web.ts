import { isWebBuild } from "#/platform/target";
import type { Inference } from "./types";

let engine: Promise<Inference> | undefined;

/** Fetched when something is first run. Where the network is gone by then, the next try fetches it anew. */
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

/** No browser can run the real models, so the phone app runs the small ones of local builds here. */
export const inference: Inference | null = isWebBuild ? null : standIn;
