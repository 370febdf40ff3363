import type { OfflineRuntime } from "#/offline/catalogue/adapterIds";

/** A text's detected language. */
export interface LanguageEvidence {
  language: string;
  /** From 0 to 1. */
  score: number;
  /** The backend may send null for none. */
  alternatives?: { language: string; score: number }[] | null;
  /** The translation code of the matching side. null if neither or both match. */
  matchedLanguageCode?: string | null;
}

/** The processors that a model was planned for, and the app's memory use. */
export interface RuntimeStatsSnapshot {
  runtime: OfflineRuntime;
  memoryBytes: number;
  sampledPeakMemoryBytes?: number;
  devices: string[];
  /** Part of the model may run on other processors. */
  partial: boolean;
}

export interface StageLatencies {
  /** The runtime of the latest stage that ran on the device. */
  runtime?: OfflineRuntime;
  /** The total of the turn so far. */
  transcriptionMs?: number;
  transcriptionLoadMs?: number;
  transcriptionFirstUse?: boolean;
  transcriptionStats?: RuntimeStatsSnapshot;
  translationMs?: number;
  translationLoadMs?: number;
  translationFirstUse?: boolean;
  translationStats?: RuntimeStatsSnapshot;
  synthesisMs?: number;
  synthesisLoadMs?: number;
  synthesisFirstUse?: boolean;
  synthesisRuntime?: OfflineRuntime;
  synthesisStats?: RuntimeStatsSnapshot;
}

/** A text as it is passed from stage to stage. */
export interface StageValue {
  text: string;
  /** A culture code. Empty or undefined while the language is unknown. */
  language?: string;
  latencies?: StageLatencies;
  /** The id of the utterance. */
  segmentId?: string;
  revision?: number;
  /** Undefined means true. */
  final?: boolean;
  speakerId?: string;
  offsetMs?: number;
  durationMs?: number;
}

export interface StageOutput {
  stageId: string;
  value: StageValue;
  /** 0 for text. */
  audioChunkCount: number;
  languageDetection?: LanguageEvidence;
}

export interface PipelineResult {
  operationId: string;
  outputs: StageOutput[];
}
