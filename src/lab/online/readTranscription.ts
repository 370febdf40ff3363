import type { TranscriptionResult } from "#/offline/contract/pipelineExecutor";
import type { StageOutput } from "#/offline/contract/stageOutput";

/** Reads a text of the backend's recogniser. Throws if a field is missing or invalid. */
export function readTranscription({ stageId, value }: StageOutput): TranscriptionResult {
  const { text, language, segmentId, revision, final, offsetMs, durationMs } = value;
  if (
    stageId !== "transcriber" ||
    typeof text !== "string" ||
    typeof language !== "string" ||
    typeof segmentId !== "string" ||
    !Number.isSafeInteger(revision) ||
    revision! < 1 ||
    typeof final !== "boolean" ||
    !Number.isFinite(offsetMs) ||
    !Number.isFinite(durationMs)
  )
    throw new Error("Invalid transcription output");
  return {
    resultId: segmentId,
    revision: revision!,
    text,
    language,
    final,
    speakerId: value.speakerId,
    latencies: value.latencies,
    offsetMs: offsetMs!,
    durationMs: durationMs!,
  };
}
