import type { OfflineModel } from "../catalogue/offlineModel";

/** A model doesn't support the chosen languages. */
export class OfflineLanguageError extends Error {
  readonly model: OfflineModel;
  /** Culture codes. */
  readonly languages: string[];

  constructor(model: OfflineModel, languages: string[]) {
    super("offline_languageUnsupported");
    this.name = "OfflineLanguageError";
    this.model = model;
    this.languages = languages;
  }
}
