/*
 * Offers another try at loading failed models, but only to allowed users in offline mode.
 */
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { useWatched } from "#/platform/Watched";
import type { LabSituation } from "../labSituation";

/** For models that could not be loaded. */
export function RetryLoading({ desk, isAllowed, surroundings, warmup }: LabSituation) {
  // While the lab is active the button stays visible but disabled, so models are not reloaded from
  // here during a session.
  const isActive = useWatched(desk.lab.state, ({ active }) => active);
  const text = useOfflineText();
  if (!isAllowed || surroundings.executionMode !== "offline" || !warmup.hasFailedModels)
    return null;
  return (
    <CallToActionButton
      text={text("offline_retryModelLoading")}
      buttonVariation="secondary"
      loading={warmup.retrying}
      disabled={isActive}
      onPress={() => void warmup.retryFailedModels()}
    />
  );
}
