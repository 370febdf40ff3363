/*
 * Declares which adapters can run offline and which models they need, and builds the registry from
 * that. Nothing is constructed here: each entry only holds a function that creates its adapter
 * from a context. `createOfflineRegistry` adds a `validate` to each entry, which compares the
 * languages of a stage with those of the entry's models.
 */
import { liteRTAdapterIds } from "../catalogue/adapterIds";
import { baseLanguage } from "#/texts/baseLanguage";
import { offlineModels } from "../catalogue/offlineModels";
import type { PipelineStage } from "../contract/pipeline";
import type { AdapterRegistration } from "./adapterContract";
import { AdapterRegistry } from "./AdapterRegistry";
import { NativeLanguageTextDetector } from "./NativeLanguageTextDetector";
import { OfflineLanguageError } from "./OfflineLanguageError";
import { Parakeet } from "./Parakeet";
import { SileroVad } from "./SileroVad";
import { Small100 } from "./Small100";
import { Supertonic } from "./Supertonic";

const ids = liteRTAdapterIds;

/** Each adapter has the id of its model. Only the language detector needs none. */
export const offlineAdapters: Record<string, Omit<AdapterRegistration, "validate">> = {
  [ids.voiceActivityDetector]: {
    capability: "voiceActivityDetector",
    modelIds: [ids.voiceActivityDetector],
    create: SileroVad.create,
  },
  [ids.transcriber]: {
    capability: "transcriber",
    modelIds: [ids.transcriber],
    // The constructor returns at once, but `create` has to give a promise.
    create: async (context) => new Parakeet(context),
  },
  [ids.languageTextDetector]: {
    capability: "languageTextDetector",
    modelIds: [],
    create: NativeLanguageTextDetector.create,
  },
  [ids.translator]: {
    capability: "translator",
    modelIds: [ids.translator],
    create: Small100.create,
  },
  [ids.synthesizer]: {
    capability: "synthesizer",
    modelIds: [ids.synthesizer],
    create: async (context) => new Supertonic(context),
  },
};

export function createOfflineRegistry(): AdapterRegistry {
  return new AdapterRegistry(
    Object.fromEntries(
      Object.entries(offlineAdapters).map(([id, adapter]) => [
        id,
        { ...adapter, validate: (stage) => checkLanguages(stage, adapter.modelIds) },
      ]),
    ),
  );
}

/**
 * Throws for the first model that lacks a wanted language. An adapter without models accepts every
 * stage.
 */
function checkLanguages(stage: PipelineStage, modelIds: readonly string[]): void {
  // A stage may name its languages in any of these three ways. Those it leaves out add nothing.
  const wanted = [
    ...(stage.languagePair ?? []),
    ...(stage.directions ?? []).flatMap(({ source, target }) => [source, target]),
    ...(stage.targetLanguage ? [stage.targetLanguage] : []),
  ];
  for (const model of offlineModels) {
    // An empty list of languages means that the model is not restricted.
    if (!modelIds.includes(model.id) || model.languages.length === 0) continue;
    // Compared by the base of the translation code, but reported by culture code.
    const lacking = wanted
      .filter(({ translationCode }) => !model.languages.includes(baseLanguage(translationCode)))
      .map(({ cultureCode }) => cultureCode);
    // The set removes repeats: directions from A to B and back name each language twice.
    if (lacking.length > 0) throw new OfflineLanguageError(model, [...new Set(lacking)]);
  }
}
