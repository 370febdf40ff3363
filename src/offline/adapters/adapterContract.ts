import type { LanguageCodePair } from "../contract/labSettings";
import type { PipelineDataType, PipelineStage } from "../contract/pipeline";
import type { TranscriptionResult } from "../contract/pipelineExecutor";
import type { LanguageEvidence } from "../contract/stageOutput";
import type { AudioPacket } from "../inference/inferenceOperations";
import type { ModelFiles } from "../inference/NativeInference";
import type { BackgroundWorkScheduling } from "../scheduling/BackgroundWorkScheduling";

export interface AdapterContext {
  files: ModelFiles;
  /** Fires when the session ends. */
  signal: AbortSignal;
  /** Where recognition could fall behind the microphone. */
  backgroundWork?: BackgroundWorkScheduling;
  /** The first stage that the adapter serves. */
  stage?: PipelineStage;
}

interface Adapter<Capability extends string> {
  readonly capability: Capability;
  dispose(): Promise<void>;
}

export interface VoiceActivityDetector extends Adapter<"voiceActivityDetector"> {
  /** The packet with its `speech` settled. */
  process(packet: AudioPacket): Promise<AudioPacket>;
}

export interface SpeakerSpan {
  speakerId: string;
  offsetMs: number;
  durationMs: number;
}

/** Tells speakers apart. No model does so yet. */
export interface Diarizer extends Adapter<"diarizer"> {
  /** All that was found so far from the earliest span given on. */
  append(packet: AudioPacket): Promise<SpeakerSpan[]>;
}

export interface TranscriptionSession {
  /** Ends once the packet waits its turn. */
  append(packet: AudioPacket): Promise<void>;
  /** Ends when all that was said is recognised. */
  pause(): Promise<void>;
  resume(): Promise<void>;
  dispose(): Promise<void>;
}

export interface Transcriber extends Adapter<"transcriber"> {
  start(
    languages: readonly LanguageCodePair[],
    onResult: (result: TranscriptionResult) => void,
    /** Comes once at most, and ends the session. */
    onFailure: (error: Error) => void,
  ): Promise<TranscriptionSession>;
}

export interface LanguageTextDetector extends Adapter<"languageTextDetector"> {
  detect(text: string, languages: readonly LanguageCodePair[]): Promise<LanguageEvidence>;
}

/** Codes of two languages. */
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
  /** Chunks are base64 of 16-bit PCM, in order. */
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
  /** Models of the catalogue that it needs. */
  modelIds: readonly string[];
  create(context: AdapterContext): Promise<OfflineAdapter>;
  /** Throws when the stage can't run. */
  validate(stage: PipelineStage): void;
}
