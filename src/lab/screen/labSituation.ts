import type { LabSessionSettings } from "#/offline/contract/labSettings";
import { useWatched } from "#/platform/Watched";
import {
  type ModelLoadingProgress,
  useModelLoadingProgress,
} from "../models/useModelLoadingProgress";
import type { LabDesk } from "./LabDesk";
import { sessionSettings, type Surroundings } from "./surroundings";

/** What all parts of the screen go by. */
export interface LabSituation {
  desk: LabDesk;
  /** The user may use the lab. Without it what was said can still be read. */
  isAllowed: boolean;
  surroundings: Surroundings;
  settings: LabSessionSettings;
  models: ModelLoadingProgress & { areReady: boolean };
}

export function useLabSituation(
  desk: LabDesk,
  isAllowed: boolean,
  surroundings: Surroundings,
): LabSituation {
  const mode = useWatched(desk.state, (choices) => choices.mode);
  const automaticPlayback = useWatched(desk.state, (choices) => choices.automaticPlayback);
  const settings = sessionSettings({ mode, automaticPlayback }, surroundings);
  const models = useModelLoadingProgress(settings, surroundings.executionMode);
  const areReady = models.missing.length === 0 && models.ready === models.total;
  return { desk, isAllowed, surroundings, settings, models: { ...models, areReady } };
}
