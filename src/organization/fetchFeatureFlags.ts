import { readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { createRepeater } from "#/services/createRepeater";
import { createLatestOnly } from "#/state/latestOnly";
import { getStore } from "#/state/storeHandle";
import { setUserFeatureFlags } from "./accountSection";

const latest = createLatestOnly();
const question = createRepeater();

/** Fetches the user's feature flags. The former ones hold until then. */
export async function fetchFeatureFlags(): Promise<void> {
  const isLatest = latest.begin();
  const answer = await askBackend(
    ApiEndpoints.userFeatureFlags(),
    readRecord<Record<string, boolean>>(),
  );
  if (!isLatest()) return;
  if (answer.ok || answer.why === "refused") question.stop();
  // Tried again, since the session log depends on them.
  else question.repeat(() => void fetchFeatureFlags());
  if (answer.ok) getStore().dispatch(setUserFeatureFlags(answer.value));
}

/** For the end of a session. */
export function forgetFeatureFlagsFetch(): void {
  latest.cancel();
  question.stop();
}
