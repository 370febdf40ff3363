/** "dictate" only writes a turn down. */
export type LinguisticMode = "translate" | "dictate";
export type LinguisticInputType = "typed" | "spoken";
export type ExecutionMode = "online" | "offline";

/** What pipelines need to know of a language. */
export interface LanguageCodePair {
  cultureCode: string;
  translationCode: string;
}

export interface LanguageSide extends LanguageCodePair {
  /** Of the language, or of its chosen dialect. */
  name: string;
}

/** 0 is the staff member's side, 1 the patient's. */
export type SideIndex = 0 | 1;

export interface LabSessionSettings {
  mode: LinguisticMode;
  /** Speech output is on. */
  automaticPlayback: boolean;
  languagePair: readonly [LanguageSide, LanguageSide];
  /** How much silence ends an automatic turn: 200 to 10000. */
  silenceTimeoutMs: number;
  excludeNoiseFromTurnSilence: boolean;
  textLangDetectionMinConfidence?: number;
  textLangDetectionMinConfidenceGap?: number;
}
