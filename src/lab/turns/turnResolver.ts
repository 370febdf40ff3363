import type { TranscriptionResult } from "#/offline/contract/pipelineExecutor";

export interface ResolvedAudio {
  /** What the recogniser is to get. */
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
  /** After so much more silence the turn ends. Undefined before the first speech. */
  readonly silenceRemainingMs?: number;
  /** Takes 16 kHz PCM, and whether it contains speech, if known. */
  accept(chunk: Uint8Array, speech?: boolean): ResolvedAudio;
  /** Words were recognised, so somebody speaks, even if too softly for the loudness to show it. */
  observeWords(words: ObservedWords): void;
  /** Returns whether the speaker has changed. */
  observeSpeakerEvidence(result: TranscriptionResult): boolean;
  finishTurn(): void;
}
