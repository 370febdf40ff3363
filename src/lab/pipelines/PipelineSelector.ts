import { getOfflineAdapterIds } from "#/offline/catalogue/adapterIds";
import type { ExecutionMode } from "#/offline/contract/labSettings";
import type { LinguisticPipeline, PipelineRequest } from "#/offline/contract/pipeline";
import {
  offlinePipeline,
  onlineAdapterIds,
  onlinePipeline,
  replayStage,
} from "./conversationPipeline";

const speechPipeline = (
  id: LinguisticPipeline["id"],
  execution: ExecutionMode,
  synthesizer: string,
): LinguisticPipeline => ({
  id,
  version: 1,
  speakerDiarization: false,
  inputs: [{ id: "replay", type: "text" }],
  stages: [replayStage(execution, synthesizer)],
  outputs: ["replaySynthesizer"],
});

const offlineSpeechPipeline = () =>
  speechPipeline("lab-offline-speech", "offline", getOfflineAdapterIds().synthesizer);
const onlineSpeechPipeline = () =>
  speechPipeline("lab-speech", "online", onlineAdapterIds.synthesizer);

/** Finds the pipeline for what the user wants. */
export const PipelineSelector = {
  select(request: PipelineRequest): LinguisticPipeline {
    const isOffline = request.executionMode === "offline";
    if (request.purpose === "conversation") {
      const build = isOffline ? offlinePipeline : onlinePipeline;
      return build(request.settings, request.input, request.sourceSide);
    }
    const pipeline = isOffline ? offlineSpeechPipeline() : onlineSpeechPipeline();
    const { language } = request;
    if (language)
      for (const stage of pipeline.stages)
        stage.languagePair = [{ cultureCode: language, translationCode: language }];
    return pipeline;
  },
};
