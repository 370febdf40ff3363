import type { OfflineRuntime } from "#/offline/catalogue/adapterIds";

/** How sure a text's language is. */
export interface LanguageEvidence {
  language: string;
  /** 0 to 1. */
  score: number;
  /** The backend may say null for none. */
  alternatives?: { language: string; score: number }[] | null;
  /** The translation code of the side it fits, null where it fits neither or both. */
  matchedLanguageCode?: string | null;
}

/** Devices that a model was planned for, and the app's memory at that time. */
export interface RuntimeStatsSnapshot {
  runtime: OfflineRuntime;
  memoryBytes: number;
  sampledPeakMemoryBytes?: number;
  devices: string[];
  /** Not all of the model's work is known to run on these devices. */
  partial: boolean;
}

export interface StageLatencies {
  /** Of the newest stage that ran on the device. */
  runtime?: OfflineRuntime;
  /** Grows over the turn. */
  transcriptionMs?: number;
  transcriptionLoadMs?: number;
  transcriptionFirstUse?: boolean;
  transcriptionStats?: RuntimeStatsSnapshot;
  translationMs?: number;
  translationLoadMs?: number;
  translationFirstUse?: boolean;
  translationStats?: RuntimeStatsSnapshot;
  /** Without playback. */
  synthesisMs?: number;
  synthesisLoadMs?: number;
  synthesisFirstUse?: boolean;
  synthesisRuntime?: OfflineRuntime;
  synthesisStats?: RuntimeStatsSnapshot;
}

/** The text that moves from stage to stage. */
export interface StageValue {
  text: string;
  /** A culture code; empty or left out while it isn't settled. */
  language?: string;
  latencies?: StageLatencies;
  /** The utterance that it stems from. */
  segmentId?: string;
  revision?: number;
  /** Left out counts as final. */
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
