import type { HubDependencies } from "../contracts";
import { toneLength } from "../speech/tone";
import { samplesOf } from "../speech/wav";
import { HubError, isRecord, type Fields } from "./protocol";

export interface Code {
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
}
export interface StageOutput {
  stageId: string;
  value: StageValue;
  audioChunkCount: number;
  languageDetection?: { language: string; score: number };
}

export const transcribers = [
  "azure-diarizer-transcriber-v1",
  "azure-diarizer-language-transcriber-v1",
];
const detector = "azure-text-language-detector-v1";
const translator = "azure-translator-v1";
const synthesizer = "azure-synthesizer-v1";
const voiceRate = 24_000;
const chunkBytes = (voiceRate * 2) / 5;
const mostStages = 50;

const isCode = (value: unknown) =>
  isRecord(value) &&
  typeof value.cultureCode === "string" &&
  typeof value.translationCode === "string";
const isList = (value: unknown, fits: (item: unknown) => boolean): boolean =>
  Array.isArray(value) && value.every(fits);

function isStage(value: unknown): boolean {
  if (!isRecord(value) || typeof value.id !== "string" || typeof value.input !== "string")
    return false;
  if (transcribers.includes(String(value.adapter)))
    return isList(value.languagePair, isCode) && (value.languagePair as Code[]).length > 0;
  if (value.adapter === detector)
    return isList(value.languagePair, isCode) && (value.languagePair as Code[]).length > 0;
  if (value.adapter === translator)
    return isList(
      value.directions,
      (way) => isRecord(way) && isCode(way.source) && isCode(way.target),
    );
  return value.adapter === synthesizer;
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
  // Every stage stands behind its input, so no circle can form.
  const known = new Set(pipeline.inputs.map((input) => input.id));
  for (const stage of pipeline.stages) {
    if (!known.has(stage.input) || known.has(stage.id))
      throw new HubError("The stages of the pipeline aren't in order");
    known.add(stage.id);
  }
  if (pipeline.stages.length > mostStages) throw new HubError("The pipeline is too long");
  return pipeline;
}

/** Runs the stages behind an input, depth first, and reports each result as it comes. */
export class PipelineRun {
  private readonly outputs: StageOutput[] = [];

  constructor(
    private readonly pipeline: Pipeline,
    private readonly operationId: string,
    private readonly deps: Pick<HubDependencies, "translations" | "speech">,
    private readonly tell: (event: Fields) => void,
  ) {}

  /** `first` is the output of a stage that ran already. */
  from(input: string, value: StageValue, first?: StageOutput): void {
    const { operationId } = this;
    if (first) this.put(first);
    if (this.follow(input, value))
      this.tell({ type: "complete", operationId, result: { operationId, outputs: this.outputs } });
    else this.tell({ type: "failure", operationId, code: "unsupported_language" });
  }

  private put(output: StageOutput): void {
    this.outputs.push(output);
    this.tell({ type: "output", operationId: this.operationId, stageId: output.stageId, output });
  }

  private follow(input: string, value: StageValue): boolean {
    for (const stage of this.pipeline.stages) {
      if (stage.input !== input || (stage.adapter === synthesizer && value.final === false))
        continue;
      const output = this.run(stage, value);
      if (!output) return false;
      this.put(output);
      if (!this.follow(stage.id, output.value)) return false;
    }
    return true;
  }

  private run(stage: Stage, { text, language, final }: StageValue): StageOutput | undefined {
    const stageId = stage.id;
    if (stage.adapter === detector)
      return {
        stageId,
        value: { text },
        audioChunkCount: 0,
        languageDetection: this.languageOf(text, stage),
      };
    if (stage.adapter === translator) {
      const way = stage.directions?.find(
        ({ source }) => source.cultureCode === language || source.translationCode === language,
      );
      if (!way) return undefined;
      const { translatedText } = this.deps.translations.translate(
        text,
        way.source.translationCode,
        way.target.translationCode,
      );
      const value = {
        text: translatedText,
        language: way.target.cultureCode,
        ...(final === false ? { final } : {}),
      };
      return { stageId, value, audioChunkCount: 0 };
    }
    return {
      stageId,
      value: { text, ...(language ? { language } : {}) },
      audioChunkCount: this.speak(stageId, text),
    };
  }

  private languageOf(
    text: string,
    { languagePair = [] }: Stage,
  ): { language: string; score: number } {
    const found = this.deps.translations.detectTextLanguage(text);
    if (!found) return { language: languagePair[0]?.translationCode ?? "", score: 0.99 };
    const code = languagePair.find(
      ({ cultureCode }) => cultureCode === found.language,
    )?.translationCode;
    return {
      language: code ?? this.deps.translations.translationCodeOf(found.language),
      score: found.score,
    };
  }

  private speak(stageId: string, text: string): number {
    const pcm = samplesOf(this.deps.speech.tone(text, toneLength(text), voiceRate));
    let sequence = 0;
    for (let at = 0; at < pcm.length; at += chunkBytes) {
      const data = pcm.subarray(at, at + chunkBytes).toString("base64");
      this.tell({
        type: "audio",
        operationId: this.operationId,
        stageId,
        sequence: sequence++,
        data,
      });
    }
    return sequence;
  }
}
