/** Models and their adapters have the same ids. */
export const liteRTModelIds = {
  voiceActivityDetector: "silero-vad-litert-6.2.3",
  transcriber: "parakeet-tdt-v3-litert",
  synthesizer: "supertonic-3-litert",
  translator: "small100-int8-litert",
} as const;

const coreMLModelIds = {
  voiceActivityDetector: "silero-vad-coreml-6.2.1",
  transcriber: "parakeet-tdt-v3-coreml",
  synthesizer: "supertonic-3-coreml",
  translator: "small100-int8-coreml",
} as const;

export const liteRTAdapterIds = {
  ...liteRTModelIds,
  languageTextDetector: "mlkit-language-id-v1",
} as const;

const coreMLAdapterIds = {
  ...coreMLModelIds,
  languageTextDetector: "apple-language-recognizer-v1",
} as const;

export type ModelId = (typeof liteRTModelIds)[keyof typeof liteRTModelIds];

/** No runtime has a diarizer yet. */
export type OfflineAdapterIds = Readonly<
  Record<keyof typeof liteRTAdapterIds, string> & { diarizer?: string }
>;

/** The same on iPhones, since the catalogue only has models for this runtime. */
export const offlineAdapterIds: OfflineAdapterIds = liteRTAdapterIds;

export const getOfflineAdapterIds = (): OfflineAdapterIds => offlineAdapterIds;

export type OfflineRuntime = "litert" | "coreml";

export function getOfflineAdapterRuntime(adapterId: string): OfflineRuntime {
  const isIn = (ids: Record<string, string>) => Object.values(ids).includes(adapterId);
  if (isIn(coreMLAdapterIds)) return "coreml";
  if (isIn(liteRTAdapterIds)) return "litert";
  throw new Error("offline_adapterUnavailable");
}
