/** "dictate" transcribes without translating. */
export type LinguisticMode = "translate" | "dictate";
export type LinguisticInputType = "typed" | "spoken";
export type ExecutionMode = "online" | "offline";

export interface LanguageCodePair {
  cultureCode: string;
  translationCode: string;
}

export interface LanguageSide extends LanguageCodePair {
  /** The name of the language or of the chosen dialect. */
  name: string;
}

/** 0 is the staff member's side, 1 the patient's. */
export type SideIndex = 0 | 1;

export interface LabSessionSettings {
  mode: LinguisticMode;
  /** Whether translations are spoken. */
  automaticPlayback: boolean;
  languagePair: readonly [LanguageSide, LanguageSide];
  /** The silence that ends an automatic turn, from 200 to 10000 ms. */
  silenceTimeoutMs: number;
  excludeNoiseFromTurnSilence: boolean;
  textLangDetectionMinConfidence?: number;
  textLangDetectionMinConfidenceGap?: number;
}
