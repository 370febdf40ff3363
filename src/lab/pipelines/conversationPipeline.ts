import { getOfflineAdapterIds, type OfflineAdapterIds } from "#/offline/catalogue/adapterIds";
import type {
  ExecutionMode,
  LabSessionSettings,
  LanguageCodePair,
  LinguisticInputType,
  SideIndex,
} from "#/offline/contract/labSettings";
import {
  SOURCE_ATTRIBUTION,
  type LinguisticPipeline,
  type PipelineStage,
  type TranslationDirection,
} from "#/offline/contract/pipeline";

/** The backend's own names. */
export const onlineAdapterIds = {
  transcriber: "azure-diarizer-transcriber-v1",
  languageTranscriber: "azure-diarizer-language-transcriber-v1",
  languageTextDetector: "azure-text-language-detector-v1",
  translator: "azure-translator-v1",
  synthesizer: "azure-synthesizer-v1",
} as const;

type Builder = (
  settings: LabSessionSettings,
  input: LinguisticInputType,
  sourceSide?: SideIndex,
) => LinguisticPipeline;

const codesOf = ({ cultureCode, translationCode }: LanguageCodePair): LanguageCodePair => ({
  cultureCode,
  translationCode,
});

/** Which languages a conversation can meet, and in which directions it translates. */
function languagesOf({ languagePair }: LabSessionSettings, sourceSide?: SideIndex) {
  const pair = [codesOf(languagePair[0]), codesOf(languagePair[1])] as const;
  const directions: TranslationDirection[] = [
    { source: pair[0], target: pair[1] },
    { source: pair[1], target: pair[0] },
  ];
  return {
    sides: sourceSide === undefined ? [...pair] : [pair[sourceSide]],
    directions,
    ownDirections: sourceSide === undefined ? directions : [directions[sourceSide]!],
  };
}

/** From the first stage on, what is spoken or typed is translated and spoken as far as the settings want it. */
function build(
  execution: ExecutionMode,
  settings: LabSessionSettings,
  input: LinguisticInputType,
  sourceSide: SideIndex | undefined,
  firstStages: PipelineStage[],
  adapters: { translator: string; synthesizer: string },
): LinguisticPipeline {
  const isOffline = execution === "offline";
  const isSpoken = input === "spoken";
  const translates = settings.mode === "translate";
  const speaks = settings.automaticPlayback;
  const { sides, directions, ownDirections } = languagesOf(settings, sourceSide);
  const source = isSpoken ? "transcriber" : "sourceSegment";
  const stages = [...firstStages];
  const { translator, synthesizer } = adapters;

  if (!isSpoken && (!isOffline || translates || speaks))
    stages.push({
      id: "sourceSegment",
      input: "languageTextDetector",
      adapter: SOURCE_ATTRIBUTION,
      execution: "offline",
      outputType: "text",
    });
  if (translates)
    stages.push({
      id: "translator",
      input: source,
      adapter: translator,
      execution,
      outputType: "text",
      directions: isOffline ? ownDirections : directions,
    });
  if (speaks) {
    const spoken = translates ? ownDirections.map(({ target }) => target) : sides;
    stages.push(
      {
        id: "synthesizer",
        input: translates ? "translator" : source,
        adapter: synthesizer,
        execution,
        outputType: "audio",
        ...(isOffline && { languagePair: spoken }),
      },
      replayStage(execution, synthesizer),
    );
  }

  return {
    id: isOffline ? "lab-offline" : "lab-online",
    version: 1,
    speakerDiarization: isSpoken && (!isOffline || !!getOfflineAdapterIds().diarizer),
    inputs: [
      isSpoken ? { id: "audio", type: "audio" } : { id: "text", type: "text" },
      ...(speaks ? [{ id: "replay", type: "text" } as const] : []),
    ],
    stages,
    outputs: [
      isSpoken ? "transcriber" : "languageTextDetector",
      ...(translates ? ["translator"] : []),
      ...(speaks ? ["synthesizer", "replaySynthesizer"] : []),
    ],
    ...(isSpoken && {
      turnResolver: {
        adapter:
          translates && sourceSide === undefined
            ? "automatic-turn-resolver"
            : "manual-turn-resolver",
        execution: "offline",
      },
    }),
  };
}

/** Speaks a text that stands in the conversation already. */
export const replayStage = (execution: ExecutionMode, adapter: string): PipelineStage => ({
  id: "replaySynthesizer",
  input: "replay",
  adapter,
  execution,
  outputType: "audio",
});

export const offlinePipeline: Builder = (settings, input, sourceSide) => {
  const ids: OfflineAdapterIds = getOfflineAdapterIds();
  const languagePair = languagesOf(settings, sourceSide).sides;
  const first: PipelineStage[] =
    input === "spoken"
      ? [
          {
            id: "voiceActivityDetector",
            input: "audio",
            adapter: ids.voiceActivityDetector,
            execution: "offline",
            outputType: "audio",
          },
          {
            id: "transcriber",
            input: "voiceActivityDetector",
            adapter: ids.transcriber,
            execution: "offline",
            outputType: "text",
            languagePair,
          },
        ]
      : [
          {
            id: "languageTextDetector",
            input: "text",
            adapter: ids.languageTextDetector,
            execution: "offline",
            outputType: "text",
            languagePair,
          },
        ];
  return build("offline", settings, input, sourceSide, first, ids);
};

export const onlinePipeline: Builder = (settings, input, sourceSide) => {
  const isSpoken = input === "spoken";
  const { transcriber, languageTranscriber, languageTextDetector } = onlineAdapterIds;
  const spokenAdapter = sourceSide === undefined ? languageTranscriber : transcriber;
  const first: PipelineStage = {
    id: isSpoken ? "transcriber" : "languageTextDetector",
    input: isSpoken ? "audio" : "text",
    adapter: isSpoken ? spokenAdapter : languageTextDetector,
    execution: "online",
    outputType: "text",
    languagePair: languagesOf(settings, sourceSide).sides,
  };
  return build("online", settings, input, sourceSide, [first], onlineAdapterIds);
};
