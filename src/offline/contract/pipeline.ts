import type {
  ExecutionMode,
  LabSessionSettings,
  LanguageCodePair,
  LinguisticInputType,
  SideIndex,
} from "./labSettings";

export type PipelineDataType = "audio" | "text";

/** Runs no adapter: a named entry for text whose language the caller has settled. */
export const SOURCE_ATTRIBUTION = "source-attribution";

export interface TranslationDirection {
  source: LanguageCodePair;
  target: LanguageCodePair;
}

export interface PipelineStage {
  /** Its output is asked for by this id. */
  id: string;
  /** An input of the pipeline, or another stage. */
  input: string;
  adapter: string;
  execution: ExecutionMode;
  outputType: PipelineDataType;
  languagePair?: LanguageCodePair[];
  directions?: TranslationDirection[];
  /** Where no direction fits. */
  targetLanguage?: LanguageCodePair;
}

interface TurnResolverChoice {
  adapter: "manual-turn-resolver" | "automatic-turn-resolver";
  /** Turns always end on the device. */
  execution: "offline";
}

export interface LinguisticPipeline {
  id: "lab-offline" | "lab-offline-speech" | "lab-online" | "lab-speech";
  version: 1;
  speakerDiarization: boolean;
  inputs: { id: string; type: PipelineDataType }[];
  stages: PipelineStage[];
  /** Stages whose outputs the caller wants. */
  outputs: string[];
  /** Of spoken pipelines. */
  turnResolver?: TurnResolverChoice;
}

/** What a pipeline is chosen by. */
export type PipelineRequest =
  | {
      purpose: "conversation";
      executionMode: ExecutionMode;
      settings: LabSessionSettings;
      input: LinguisticInputType;
      /** Left out when both sides may speak. */
      sourceSide?: SideIndex;
    }
  | {
      purpose: "synthesis";
      executionMode: ExecutionMode;
      /** A culture code. */
      language?: string;
    };
