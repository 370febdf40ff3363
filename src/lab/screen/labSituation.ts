import { useNavigationState } from "@react-navigation/native";
import type { LabSessionSettings } from "#/offline/contract/labSettings";
import { useOfflineModelWarmup } from "#/offline/warmup/useOfflineModelWarmup";
import { useWatched } from "#/platform/Watched";
import { Tabs } from "#/routes/routes";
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
  /** Kept loaded while the lab is the chosen tab, also under its settings. */
  warmup: ReturnType<typeof useOfflineModelWarmup>;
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
  const isInFront = useNavigationState(
    ({ routes, index }) => routes[index]?.name === Tabs.LinguisticLab,
  );
  const warmup = useOfflineModelWarmup(isInFront);
  return { desk, isAllowed, surroundings, settings, models: { ...models, areReady }, warmup };
}
