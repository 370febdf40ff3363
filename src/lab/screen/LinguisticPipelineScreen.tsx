/*
 * Reads the chosen languages and dialects from the store, joins them into a pair and hands it to
 * the lab screen. The feature flag is passed on and doesn't hide the screen here.
 */
import { useMemo } from "react";
import type { LanguageSide } from "#/offline/contract/labSettings";
import { LINGUISTIC_LAB_FLAG_KEY } from "#/services/remoteConfig";
import {
  selectActiveSourceLiveTranslateDialect,
  selectActiveTargetLiveTranslateDialect,
  selectLiveTranslateSourceLanguage,
  selectTargetLanguage,
  selectUserLanguage,
} from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { LabScreen } from "./LabScreen";
import { toLanguageSide } from "./languageSide";

/** The lab's tab: a conversation in the two languages of live translation. */
export function LinguisticPipelineScreen() {
  const isAllowed = useFeatureFlag({ flagKey: LINGUISTIC_LAB_FLAG_KEY });
  const userLanguage = useAppSelector(selectUserLanguage);
  // Until a source is chosen, the user's own language takes its place.
  const source = useAppSelector(selectLiveTranslateSourceLanguage) ?? userLanguage;
  const target = useAppSelector(selectTargetLanguage);
  const sourceDialect = useAppSelector(selectActiveSourceLiveTranslateDialect);
  const targetDialect = useAppSelector(selectActiveTargetLiveTranslateDialect);
  // Keeps the same pair until a language or dialect changes, so other renders don't pass on a new
  // one.
  const languagePair = useMemo(
    (): [LanguageSide, LanguageSide] | undefined =>
      source &&
      target && [toLanguageSide(source, sourceDialect), toLanguageSide(target, targetDialect)],
    [source, target, sourceDialect, targetDialect],
  );
  // Stands after the hooks, which must run in the same order on each render.
  if (!languagePair) return null;
  return <LabScreen isAllowed={isAllowed} languagePair={languagePair} />;
}
