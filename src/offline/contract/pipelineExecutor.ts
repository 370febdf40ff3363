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

/** One revision of one utterance. */
export interface TranscriptionResult {
  /** Shared by all revisions of the utterance. */
  resultId: string;
  /** From 1 on. */
  revision: number;
  text: string;
  /** A culture or translation code. */
  language: string;
  /** The text won't change any more. */
  final: boolean;
  /** From the first audio of the session on. */
  offsetMs: number;
  durationMs: number;
  /** "unknown", in any case of letters, means none. */
  speakerId?: string;
  languageUncertain?: boolean;
  /** What was heard where it is neither side of the pair. */
  detectedLanguage?: string;
  latencies?: StageLatencies;
}

export interface InputSubmission {
  /** A text input of the pipeline, or a stage that takes text. */
  inputId: string;
  value: Pick<StageValue, "text" | "language" | "segmentId" | "revision" | "final">;
}

export interface SessionOpening {
  settings: LabSessionSettings;
  pipeline: LinguisticPipeline;
  /**
   * Each new revision of a spoken text, with the work of the stages behind it. Who doesn't keep that work
   * cancels it.
   */
  onTranscription(result: TranscriptionResult, operation: PipelineOperation): void;
  /** The open session failed and is closed. Comes once at most. */
  onFailure(error: unknown): void;
  /** Whoever runs the pipeline has given no sign of life for long, or has given one again. The session goes on. */
  onSilence?(isSilent: boolean): void;
  /** Asked before a revision recognised on the device is reported, to settle its language from context. */
  resolveTranscription(result: TranscriptionResult): TranscriptionResult;
}

/** Runs a pipeline: on the device or through the backend, one session at a time. */
export interface PipelineExecutor {
  /** Fails when a session is open or the pipeline can't run. */
  initializeSession(opening: SessionOpening): Promise<SessionIdentity>;
  /** Gives the work at once; outputs and audio arrive through it. */
  submitInput(session: SessionIdentity, submission: InputSubmission): PipelineOperation;
  /** Base64 of 16 kHz mono 16-bit PCM. */
  appendAudio(session: SessionIdentity, chunk: string): Promise<void>;
  /**
   * No more audio for now: what has arrived is recognised to its end. Its last results may come later. Gives whether
   * all of it is known to have arrived.
   */
  completeTranscriptionInput(session: SessionIdentity): Promise<boolean>;
  resumeTranscription(session: SessionIdentity): Promise<void>;
  /** Without a session: whichever is open or opening. With another one than the open one: nothing. */
  cancelSession(session?: SessionIdentity): Promise<void>;
}
