import type { TranscriptionResult } from "#/offline/contract/pipelineExecutor";

export interface ResolvedAudio {
  /** What is to be passed on. */
  audio: Uint8Array;
  hasSpeech: boolean;
  hasEnded: boolean;
}

export interface ObservedWords {
  endedAgoMs: number;
  /** More may follow in the same sentence. */
  isPartial: boolean;
  /** About as loud as those who speak to the phone. */
  isLoud: boolean;
}

/** Decides when a spoken turn is over. */
export interface TurnResolver {
  /** Somebody speaks, so the phone keeps quiet. */
  readonly isSpeaking: boolean;
  /** How long the silence may last until the turn ends; nothing while nobody has spoken. */
  readonly silenceRemainingMs?: number;
  /** Chunks of 16 kHz PCM, with whether they hold speech where that is known. */
  accept(chunk: Uint8Array, speech?: boolean): ResolvedAudio;
  /** Words of the turn were recognised, so somebody speaks, however softly. */
  observeWords(words: ObservedWords): void;
  /** Tells whether somebody else speaks than before. */
  observeSpeakerEvidence(result: TranscriptionResult): boolean;
  finishTurn(): void;
}
