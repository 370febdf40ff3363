/*
 * Defines the shape of a pipeline and checks one that comes from a client before it is used. The
 * shape of the inputs and stages is checked first, then the order of the stages, which relies on
 * their ids being strings. Whatever doesn't fit is refused with a HubError, so the client learns
 * the reason.
 */
import type { DetectedLanguage } from "../contracts";
import { HubError, isRecord } from "./protocol";

interface Code {
  cultureCode: string;
  translationCode: string;
}
export interface Stage {
  id: string;
  input: string;
  adapter: string;
  languagePair?: Code[];
  directions?: { source: Code; target: Code }[];
}
export interface Pipeline {
  id: string;
  inputs: { id: string; type: string }[];
  stages: Stage[];
}
export interface StageValue {
  text: string;
  language?: string;
  final?: boolean;
  segmentId?: string;
  revision?: number;
  speakerId?: string;
  offsetMs?: number;
  durationMs?: number;
  /** How long the stages took so far. */
  latencies?: { transcriptionMs?: number; translationMs?: number; synthesisMs?: number };
}
export interface StageOutput {
  stageId: string;
  value: StageValue;
  audioChunkCount: number;
  languageDetection?: Omit<DetectedLanguage, "delayMs">;
}

export const transcribers = [
  "azure-diarizer-transcriber-v1",
  "azure-diarizer-language-transcriber-v1",
];
export const detector = "azure-text-language-detector-v1";
export const translator = "azure-translator-v1";
export const synthesizer = "azure-synthesizer-v1";
const mostStages = 50;

const isCode = (value: unknown) =>
  isRecord(value) &&
  typeof value.cultureCode === "string" &&
  typeof value.translationCode === "string";
/**
 * An empty list passes, so a caller that needs at least one item must check the length itself.
 */
const isList = (value: unknown, fits: (item: unknown) => boolean): boolean =>
  Array.isArray(value) && value.every(fits);

function isStage(value: unknown): boolean {
  if (!isRecord(value) || typeof value.id !== "string" || typeof value.input !== "string")
    return false;
  // Transcribers and the detector need at least one language. The cast holds because isList has
  // run before it.
  if ([...transcribers, detector].includes(String(value.adapter)))
    return isList(value.languagePair, isCode) && (value.languagePair as Code[]).length > 0;
  if (value.adapter === translator)
    return isList(
      value.directions,
      (way) => isRecord(way) && isCode(way.source) && isCode(way.target),
    );
  // A synthesizer may leave out its languages, but a list that is there must fit. An adapter of
  // any other name is refused here.
  return value.adapter === synthesizer && isList(value.languagePair ?? [], isCode);
}

export function pipelineFrom(value: unknown): Pipeline {
  const fits =
    isRecord(value) &&
    typeof value.id === "string" &&
    isList(value.stages, isStage) &&
    isList(
      value.inputs,
      (input) => isRecord(input) && typeof input.id === "string" && typeof input.type === "string",
    );
  if (!fits) throw new HubError("The pipeline can't be run");
  const pipeline = value as unknown as Pipeline;
  // Each stage comes after its input, so there are no cycles.
  const known = new Set(pipeline.inputs.map((input) => input.id));
  // With the input "mic", a stage "a" that reads "mic" and then "b" that reads "a" pass. In
  // reverse order "b" fails, as "a" isn't known yet. An id that an input or an earlier stage has
  // taken is refused too.
  for (const stage of pipeline.stages) {
    if (!known.has(stage.input) || known.has(stage.id))
      throw new HubError("The stages of the pipeline aren't in order");
    known.add(stage.id);
  }
  // Exactly 50 stages still pass.
  if (pipeline.stages.length > mostStages) throw new HubError("The pipeline is too long");
  return pipeline;
}
