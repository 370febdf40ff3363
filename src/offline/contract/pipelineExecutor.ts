import type { LabSessionSettings } from "./labSettings";
import type { LinguisticPipeline } from "./pipeline";
import type { PipelineOperation } from "./PipelineOperation";
import type { StageLatencies, StageValue } from "./stageOutput";

export interface SessionIdentity {
  interactionId: string;
  attemptId: string;
}

export const isSameSession = (one: SessionIdentity, other: SessionIdentity): boolean =>
  one.interactionId === other.interactionId && one.attemptId === other.attemptId;

/** One revision of an utterance's text. */
export interface TranscriptionResult {
  /** The same for all revisions of the utterance. */
  resultId: string;
  /** Starts at 1. */
  revision: number;
  text: string;
  /** A culture or translation code. */
  language: string;
  /** No further revisions of the text follow. */
  final: boolean;
  /** Counted from the session's first audio. */
  offsetMs: number;
  durationMs: number;
  /** "unknown" means none, in upper or lower case. */
  speakerId?: string;
  languageUncertain?: boolean;
  /** Only set if it is neither side's language. */
  detectedLanguage?: string;
  latencies?: StageLatencies;
}

export interface InputSubmission {
  /** The id of a text input of the pipeline, or of a stage that takes text. */
  inputId: string;
  value: Pick<StageValue, "text" | "language" | "segmentId" | "revision" | "final">;
}

export interface SessionOpening {
  settings: LabSessionSettings;
  pipeline: LinguisticPipeline;
  /**
   * Called for each new revision of a transcribed text, with the operation of the stages that follow. A caller that
   * doesn't need the operation has to cancel it.
   */
  onTranscription(result: TranscriptionResult, operation: PipelineOperation): void;
  /** Called at most once, when the session has failed. It is closed then. */
  onFailure(error: unknown): void;
  /** Called when the backend hasn't answered for a while, and when it answers again. The session continues. */
  onSilence?(isSilent: boolean): void;
  /** Called for each revision from the device before it is reported, to correct its language from the context. */
  resolveTranscription(result: TranscriptionResult): TranscriptionResult;
}

/** Runs a pipeline on the device or through the backend, one session at a time. */
export interface PipelineExecutor {
  /** Rejects if a session is open or the pipeline can't run. */
  initializeSession(opening: SessionOpening): Promise<SessionIdentity>;
  /** Returns at once. Outputs and audio arrive through the operation. */
  submitInput(session: SessionIdentity, submission: InputSubmission): PipelineOperation;
  /** Takes base64 of 16 kHz mono 16-bit PCM. */
  appendAudio(session: SessionIdentity, chunk: string): Promise<void>;
  /**
   * Ends the audio of a turn, which is then recognised to its end. The last results may arrive later. Gives whether all
   * audio is known to have arrived.
   */
  completeTranscriptionInput(session: SessionIdentity): Promise<boolean>;
  resumeTranscription(session: SessionIdentity): Promise<void>;
  /** Without an argument, cancels any session that is open or being opened. Ignores sessions that aren't open. */
  cancelSession(session?: SessionIdentity): Promise<void>;
}
