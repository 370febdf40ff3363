import type { ExecutionMode, LabSessionSettings } from "#/offline/contract/labSettings";
import type { LinguisticPipeline } from "#/offline/contract/pipeline";
import type { PipelineOperation } from "#/offline/contract/PipelineOperation";
import type {
  PipelineExecutor,
  SessionIdentity,
  TranscriptionResult,
} from "#/offline/contract/pipelineExecutor";
import type { LabAudio } from "./audio/LabAudio";
import type { Conversation } from "./Conversation";
import type { ConversationSegment } from "./segments/ConversationSegment";
import type { ConversationSegments } from "./segments/ConversationSegments";
import type { SpeechPlaybackQueue } from "./speech/SpeechPlaybackQueue";
import type { Turns } from "./turns/Turns";

/** What all interactions share. */
export interface Lab {
  readonly conversation: Conversation;
  readonly segments: ConversationSegments;
  readonly turns: Turns;
  readonly executor: PipelineExecutor;
  readonly audio: LabAudio;
  readonly speech: SpeechPlaybackQueue;
  /** Ends the interaction if it still runs, and shows the failure. */
  fail(interaction: InteractionContext, failure?: unknown): void;
  /** Ends the interaction if it still runs. */
  end(interaction: InteractionContext, withCue?: boolean): void;
}

/** `Interaction` as its own parts see it. With the class itself, their imports would form a circle. */
export interface InteractionContext {
  readonly isOver: boolean;
  readonly session?: SessionIdentity;
  pendingText?: string;
  replayed?: Set<string>;
  readonly lab: Lab;
  readonly settings: LabSessionSettings;
  readonly executionMode: ExecutionMode;
  readonly pipeline: LinguisticPipeline;
  readonly isManual: boolean;
  readonly hearing?: {
    readonly isSpeaking: boolean;
    readonly isMuting: boolean;
    readonly closing?: Promise<void>;
    observeText(result: TranscriptionResult, turnId: string): boolean;
    observeSpeaker(result: TranscriptionResult): boolean;
    reopen(isWanted: () => boolean): Promise<void>;
  };
  readonly speaking: {
    awaitsNewSpeech: boolean;
    isSuppressing: boolean;
    speak(): Promise<void>;
    suppress(): Promise<void>;
    interrupt(): void;
  };
  readonly translating: {
    translate(segment: ConversationSegment, operation?: PipelineOperation): Promise<void>;
    settled(): Promise<void>;
    retire(segmentIds: string[]): void;
  };
}
