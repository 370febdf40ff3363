import { readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { createRepeater } from "#/services/createRepeater";
import { createLatestOnly } from "#/state/latestOnly";
import { getStore } from "#/state/storeHandle";
import { setUserFeatureFlags } from "./accountSection";

const latest = createLatestOnly();
const question = createRepeater();

/** Fetches the user's feature flags. Until then the stored ones apply. */
export async function fetchFeatureFlags(): Promise<void> {
  const isLatest = latest.begin();
  const answer = await askBackend(
    ApiEndpoints.userFeatureFlags(),
    readRecord<Record<string, boolean>>(),
  );
  if (!isLatest()) return;
  if (answer.ok || answer.why === "refused") question.stop();
  // Retried, since the session log depends on the flags.
  else question.repeat(() => void fetchFeatureFlags());
  if (answer.ok) getStore().dispatch(setUserFeatureFlags(answer.value));
}

/** Called at a sign-out. */
export function forgetFeatureFlagsFetch(): void {
  latest.cancel();
  question.stop();
}
