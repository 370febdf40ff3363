import type {
  ExecutionMode,
  LabSessionSettings,
  LanguageCodePair,
  LinguisticInputType,
  SideIndex,
} from "./labSettings";

export type PipelineDataType = "audio" | "text";

/** A stage without an adapter, for texts whose language the caller already knows. */
export const SOURCE_ATTRIBUTION = "source-attribution";

export interface TranslationDirection {
  source: LanguageCodePair;
  target: LanguageCodePair;
}

export interface PipelineStage {
  id: string;
  /** The id of a pipeline input or of another stage. */
  input: string;
  adapter: string;
  execution: ExecutionMode;
  outputType: PipelineDataType;
  languagePair?: LanguageCodePair[];
  directions?: TranslationDirection[];
  /** Used if no direction matches the text's language. */
  targetLanguage?: LanguageCodePair;
}

interface TurnResolverChoice {
  adapter: "manual-turn-resolver" | "automatic-turn-resolver";
  /** The device decides when a turn ends, also in online pipelines. */
  execution: "offline";
}

export interface LinguisticPipeline {
  id: "lab-offline" | "lab-offline-speech" | "lab-online" | "lab-speech";
  version: 1;
  speakerDiarization: boolean;
  inputs: { id: string; type: PipelineDataType }[];
  stages: PipelineStage[];
  /** The ids of the stages whose outputs are returned. */
  outputs: string[];
  /** Only set for spoken input. */
  turnResolver?: TurnResolverChoice;
}

/** Determines which pipeline is used. */
export type PipelineRequest =
  | {
      purpose: "conversation";
      executionMode: ExecutionMode;
      settings: LabSessionSettings;
      input: LinguisticInputType;
      /** Undefined if both sides may speak. */
      sourceSide?: SideIndex;
    }
  | {
      purpose: "synthesis";
      executionMode: ExecutionMode;
      /** A culture code. */
      language?: string;
    };
