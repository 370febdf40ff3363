type ModelCapability = "voiceActivityDetector" | "transcriber" | "translator" | "synthesizer";

/** What users do with a model. */
export type ModelWorkflow = "speech-input" | "typed-input" | "translation" | "speech-output";

export interface ModelArtifact {
  /** Below the folder of the model's revision; may name sub-folders. */
  path: string;
  /** A full address, or one below the place where the app's own models lie. */
  url: string;
  bytes: number;
  /** Lower-case hexadecimal. Without it the model is refused. */
  sha256: string;
}

export interface OfflineModel {
  id: string;
  name: string;
  revision: string;
  /** The publisher's page; empty when there is none. */
  source: string;
  /** Came with the app: never downloaded, never removed. */
  bundled: boolean;
  artifacts: readonly ModelArtifact[];
  /** Base codes such as "en". Empty: any language. */
  languages: readonly string[];
  workflows: readonly ModelWorkflow[];
  capability: ModelCapability;
}
