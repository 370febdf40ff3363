import type { LinguisticPipeline, PipelineStage } from "#/offline/contract/pipeline";

/** A pipeline as the backend sees it: its own stages, and what reaches and leaves them. */
interface ProjectedPipeline {
  id: string;
  version: number;
  inputs: LinguisticPipeline["inputs"];
  stages: Omit<PipelineStage, "execution" | "outputType">[];
  outputs: string[];
}

export function projectOnlinePipeline({
  id,
  version,
  inputs,
  stages,
  outputs,
}: LinguisticPipeline): ProjectedPipeline {
  const online = stages.filter(({ execution }) => execution === "online");
  const onlineIds = new Set(online.map((stage) => stage.id));
  const typeOf = (inputId: string) => {
    const type =
      inputs.find((input) => input.id === inputId)?.type ??
      stages.find((stage) => stage.id === inputId)?.outputType;
    if (!type) throw new Error(`Missing pipeline input: ${inputId}`);
    return type;
  };
  const inputIds = new Set(
    online.map(({ input }) => input).filter((input) => !onlineIds.has(input)),
  );
  const isWanted = (stageId: string) =>
    outputs.includes(stageId) ||
    stages.some(({ execution, input }) => execution === "offline" && input === stageId);
  return {
    id,
    version,
    inputs: [...inputIds].map((inputId) => ({ id: inputId, type: typeOf(inputId) })),
    stages: online.map(({ execution: _execution, outputType: _outputType, ...stage }) => stage),
    outputs: [...onlineIds].filter(isWanted),
  };
}
