/*
 * Collects the conditions of an interaction from the settings, the account and the language pair,
 * and combines them with the user's own choices into session settings. What a language can do
 * depends on the execution mode. Wishes that can't be fulfilled are turned off here, so the
 * session gets only values that already take speech output and offline inference into account.
 */
import { offlineModels } from "#/offline/catalogue/offlineModels";
import { offlineLanguageSupport } from "#/offline/catalogue/offlineLanguageSupport";
import type {
  ExecutionMode,
  LabSessionSettings,
  LanguageSide,
  LinguisticMode,
} from "#/offline/contract/labSettings";
import { offlineUnavailableReason } from "#/offline/inference/inferenceModule";
import { selectCurrentOrganization, selectUserInfo } from "#/organization/accountSection";
import {
  selectLinguisticLabExcludeNoiseFromTurnSilence,
  selectLinguisticLabExecutionMode,
  selectLinguisticLabTurnSilenceTimeoutMs,
} from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import type { Id } from "#/services/records";

/** What an interaction is made with and the lab's screen doesn't decide. A change of any of it ends the interaction. */
export interface Surroundings {
  languagePair: readonly [LanguageSide, LanguageSide];
  executionMode: ExecutionMode;
  /** Whether each side can be heard. */
  speechInput: readonly [boolean, boolean];
  /** Whether both sides can be spoken to. */
  speechOutput: boolean;
  silenceTimeoutMs: number;
  excludeNoiseFromTurnSilence: boolean;
  organizationId?: Id;
  userId?: string;
}

/** What the user chose for this conversation. */
export interface SessionPreference {
  mode: LinguisticMode;
  automaticPlayback: boolean;
}

/**
 * Automatic playback needs the user's wish and speech output on both sides. If one of the two
 * languages can't be spoken, the session gets false and the preference itself stays as it was.
 */
export const sessionSettings = (
  { mode, automaticPlayback }: SessionPreference,
  surroundings: Surroundings,
): LabSessionSettings => ({
  mode,
  automaticPlayback: automaticPlayback && surroundings.speechOutput,
  languagePair: surroundings.languagePair,
  silenceTimeoutMs: surroundings.silenceTimeoutMs,
  excludeNoiseFromTurnSilence: surroundings.excludeNoiseFromTurnSilence,
});

export function useSurroundings(languagePair: Surroundings["languagePair"]): Surroundings {
  const executionMode = useAppSelector(selectLinguisticLabExecutionMode);
  // Only the stored wish. It counts below as long as nothing makes offline inference unavailable,
  // whatever the execution mode is.
  const excludesNoise = useAppSelector(selectLinguisticLabExcludeNoiseFromTurnSilence);
  // Online, both languages count as fully supported without a lookup. Offline, each is looked up
  // in the catalogue by its two codes.
  const [first, second] = languagePair.map(({ cultureCode, translationCode }) =>
    executionMode === "online"
      ? { speechInput: true, speechOutput: true }
      : offlineLanguageSupport(
          { languageCode: cultureCode, machineTranslationLanguageCode: translationCode },
          offlineModels,
        ),
  );
  // Some values are read by hooks inside this object, so no conditional return may be put before
  // it.
  return {
    languagePair,
    executionMode,
    speechInput: [!!first?.speechInput, !!second?.speechInput],
    speechOutput: !!first?.speechOutput && !!second?.speechOutput,
    silenceTimeoutMs: useAppSelector(selectLinguisticLabTurnSilenceTimeoutMs),
    excludeNoiseFromTurnSilence: excludesNoise && !offlineUnavailableReason(),
    organizationId: useAppSelector(selectCurrentOrganization)?.id,
    userId: useAppSelector(selectUserInfo)?.id,
  };
}
