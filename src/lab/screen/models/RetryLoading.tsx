import { useNavigationState } from "@react-navigation/native";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { useOfflineModelWarmup } from "#/offline/warmup/useOfflineModelWarmup";
import { Tabs } from "#/routes/routes";
import { useWatched } from "#/platform/Watched";
import type { LabSituation } from "../labSituation";

/** Keeps the models at hand while the lab is the chosen tab, also under its settings. Those that failed can be tried again. */
export function RetryLoading({ desk, isAllowed, surroundings }: LabSituation) {
  const isInFront = useNavigationState(
    ({ routes, index }) => routes[index]?.name === Tabs.LinguisticLab,
  );
  const { hasFailedModels, retrying, retryFailedModels } = useOfflineModelWarmup(isInFront);
  const isActive = useWatched(desk.lab.state, ({ active }) => active);
  const text = useOfflineText();
  if (!isAllowed || surroundings.executionMode !== "offline" || !hasFailedModels) return null;
  return (
    <CallToActionButton
      text={text("offline_retryModelLoading")}
      buttonVariation="secondary"
      loading={retrying}
      disabled={isActive}
      onPress={() => void retryFailedModels()}
    />
  );
}
