import type { LanguageCodePair } from "../contract/labSettings";
import type { PipelineDataType, PipelineStage } from "../contract/pipeline";
import type { TranscriptionResult } from "../contract/pipelineExecutor";
import type { LanguageEvidence } from "../contract/stageOutput";
import type { AudioPacket } from "../inference/inferenceOperations";
import type { ModelFiles } from "../inference/NativeInference";
import type { BackgroundWorkScheduling } from "../scheduling/BackgroundWorkScheduling";

export interface AdapterContext {
  files: ModelFiles;
  /** Aborted when the session ends. */
  signal: AbortSignal;
  /** Given on devices where other work would slow down speech recognition. */
  backgroundWork?: BackgroundWorkScheduling;
  /** The first stage that uses the adapter. */
  stage?: PipelineStage;
}

interface Adapter<Capability extends string> {
  readonly capability: Capability;
  dispose(): Promise<void>;
}

export interface VoiceActivityDetector extends Adapter<"voiceActivityDetector"> {
  /** Gives the packet with `speech` filled in. */
  process(packet: AudioPacket): Promise<AudioPacket>;
}

export interface SpeakerSpan {
  speakerId: string;
  offsetMs: number;
  durationMs: number;
}

/** Tells speakers apart. No model of the catalogue can do so yet. */
export interface Diarizer extends Adapter<"diarizer"> {
  /** Gives all spans from the first new or changed one on. They replace the former ones of that time. */
  append(packet: AudioPacket): Promise<SpeakerSpan[]>;
}

export interface TranscriptionSession {
  /** Resolves when the packet is in the queue, not when it has been recognised. */
  append(packet: AudioPacket): Promise<void>;
  /** Resolves when all audio so far has been recognised. */
  pause(): Promise<void>;
  resume(): Promise<void>;
  dispose(): Promise<void>;
}

export interface Transcriber extends Adapter<"transcriber"> {
  start(
    languages: readonly LanguageCodePair[],
    onResult: (result: TranscriptionResult) => void,
    /** Called at most once. The session has ended then. */
    onFailure: (error: Error) => void,
  ): Promise<TranscriptionSession>;
}

export interface LanguageTextDetector extends Adapter<"languageTextDetector"> {
  detect(text: string, languages: readonly LanguageCodePair[]): Promise<LanguageEvidence>;
}

/** Language codes. */
export interface Direction {
  source: string;
  target: string;
}

export interface Translator extends Adapter<"translator"> {
  prepare?(direction: Direction, signal: AbortSignal): Promise<void>;
  translate(text: string, direction: Direction, signal: AbortSignal): Promise<string>;
}

export interface SpokenText {
  text: string;
  language: string;
  /** Gets base64 of 16-bit PCM, in order. */
  onChunk: (chunk: string) => void;
}

export interface Synthesizer extends Adapter<"synthesizer"> {
  prepare?(): Promise<void>;
  synthesize(speech: SpokenText, signal: AbortSignal): Promise<void>;
}

export type OfflineAdapter =
  | VoiceActivityDetector
  | Diarizer
  | Transcriber
  | LanguageTextDetector
  | Translator
  | Synthesizer;

type AdapterCapability = OfflineAdapter["capability"];

export const capabilityIo: Record<
  AdapterCapability,
  { input: PipelineDataType; output: PipelineDataType }
> = {
  voiceActivityDetector: { input: "audio", output: "audio" },
  diarizer: { input: "audio", output: "audio" },
  transcriber: { input: "audio", output: "text" },
  languageTextDetector: { input: "text", output: "text" },
  translator: { input: "text", output: "text" },
  synthesizer: { input: "text", output: "audio" },
};

export interface AdapterRegistration {
  capability: AdapterCapability;
  /** The models that the adapter needs. */
  modelIds: readonly string[];
  create(context: AdapterContext): Promise<OfflineAdapter>;
  /** Throws if the adapter can't run the stage. */
  validate(stage: PipelineStage): void;
}
