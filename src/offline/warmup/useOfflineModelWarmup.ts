import { useEffect, useState } from "react";
import type { RootState } from "#/state/RootState";
import type { Language } from "#/services/records";
import { LINGUISTIC_LAB_FLAG_KEY } from "#/services/remoteConfig";
import {
  selectActiveSourceLiveTranslateDialect,
  selectActiveTargetLiveTranslateDialect,
  selectLinguisticLabExecutionMode,
  selectLiveTranslateSourceLanguage,
  selectTargetLanguage,
  selectUserLanguage,
} from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useWatched } from "#/platform/Watched";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { offlineUnavailableReason } from "../inference/inferenceModule";
import { offlineModelStore, offlineRegistry } from "../offlineRuntime";
import { ModelWarmup } from "./ModelWarmup";

/** Keeps the offline models loaded while the lab has the focus. */
export function useOfflineModelWarmup(isLabFocused: boolean) {
  const [warmup] = useState(() => new ModelWarmup(offlineModelStore, offlineRegistry));
  const isAllowed = useFeatureFlag({ flagKey: LINGUISTIC_LAB_FLAG_KEY });
  const isOffline = useAppSelector(selectLinguisticLabExecutionMode) === "offline";
  const source = useAppSelector(selectSourceCulture);
  const target = useAppSelector(selectTargetCulture);
  const isActive = isLabFocused && isAllowed && isOffline && !offlineUnavailableReason();

  useEffect(() => {
    if (isActive) warmup.start([source, target]);
    else void warmup.stop();
  }, [warmup, isActive, source, target]);
  useEffect(() => () => void warmup.stop(), [warmup]);

  return { ...useWatched(warmup.state), retryFailedModels: warmup.retryFailedModels };
}

const selectSourceCulture = (state: RootState) =>
  cultureOf(
    selectLiveTranslateSourceLanguage(state) ?? selectUserLanguage(state),
    selectActiveSourceLiveTranslateDialect(state),
  );

const selectTargetCulture = (state: RootState) =>
  cultureOf(selectTargetLanguage(state), selectActiveTargetLiveTranslateDialect(state));

/** The culture code of the chosen dialect, else of the default one. */
function cultureOf(language: Language | undefined, chosen: string | undefined) {
  const dialect = language?.dialects.find(({ isDefault }) => isDefault) ?? language?.dialects[0];
  return chosen || dialect?.cultureCode || language?.languageCode;
}
