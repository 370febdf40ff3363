type ModelCapability = "voiceActivityDetector" | "transcriber" | "translator" | "synthesizer";

/** What a model is used for. */
export type ModelWorkflow = "speech-input" | "typed-input" | "translation" | "speech-output";

export interface ModelArtifact {
  /** Relative to the folder of the model's revision. May contain sub-folders. */
  path: string;
  url: string;
  bytes: number;
  /** In lower-case hexadecimal digits. Without it the model can't be downloaded. */
  sha256: string;
}

export interface OfflineModel {
  id: string;
  name: string;
  revision: string;
  /** The publisher's page; empty when there is none. */
  source: string;
  /** Shipped with the app, so it is never downloaded or removed. */
  bundled: boolean;
  artifacts: readonly ModelArtifact[];
  /** Base codes such as "en". Empty if the model supports all languages. */
  languages: readonly string[];
  workflows: readonly ModelWorkflow[];
  capability: ModelCapability;
}
