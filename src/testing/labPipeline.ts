import { PipelineSelector } from "#/lab/pipelines/PipelineSelector";
import type { LabSessionSettings, LinguisticInputType } from "#/offline/contract/labSettings";

const spanish = { name: "Spanish", cultureCode: "es-ES", translationCode: "es" };

/** A conversation in English and another language, with speech output. */
export const labSettings = (patient = spanish): LabSessionSettings => ({
  mode: "translate",
  automaticPlayback: true,
  languagePair: [{ name: "English", cultureCode: "en-US", translationCode: "en" }, patient],
  silenceTimeoutMs: 1000,
  excludeNoiseFromTurnSilence: false,
});

export const offlinePipelineFor = (input: LinguisticInputType, patient = spanish) =>
  PipelineSelector.select({
    purpose: "conversation",
    executionMode: "offline",
    settings: labSettings(patient),
    input,
  });
