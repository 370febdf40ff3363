import type { Language } from "#/services/records";
import { baseLanguage } from "#/texts/baseLanguage";
import type { ModelWorkflow, OfflineModel } from "./offlineModel";

interface OfflineLanguageSupport {
  translation: boolean;
  speechInput: boolean;
  speechOutput: boolean;
}

/** Tells what works in the language without a network once all models are installed. */
export function offlineLanguageSupport(
  language: Pick<Language, "languageCode" | "machineTranslationLanguageCode">,
  models: readonly Pick<OfflineModel, "languages" | "workflows">[],
): OfflineLanguageSupport {
  const base = baseLanguage(language.machineTranslationLanguageCode || language.languageCode);
  const isSupported = (workflow: ModelWorkflow) => {
    const needed = models.filter(({ workflows }) => workflows.includes(workflow));
    return (
      needed.length > 0 &&
      needed.every(({ languages }) => languages.length === 0 || languages.includes(base))
    );
  };
  return {
    translation: isSupported("translation"),
    speechInput: isSupported("speech-input"),
    speechOutput: isSupported("speech-output"),
  };
}
