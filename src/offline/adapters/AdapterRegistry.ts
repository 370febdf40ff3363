/*
 * Looks up adapters by id and decides whether a pipeline can run with them. A pipeline is read as
 * a graph in which a stage names one input, either an input of the pipeline or another stage.
 * `models` and `initialize` validate first and then rely on known adapters and matching types.
 * Stages that use `SOURCE_ATTRIBUTION` have no registration, so both leave them out.
 */
import {
  type LinguisticPipeline,
  type PipelineStage,
  SOURCE_ATTRIBUTION,
} from "../contract/pipeline";
import {
  type AdapterContext,
  type AdapterRegistration,
  type OfflineAdapter,
  capabilityIo,
} from "./adapterContract";

const invalidPipeline = () => new Error("offline_invalidPipeline");

/**
 * A point of the graph: an input of the pipeline or a stage. `type` is what it puts out, not what
 * it takes in.
 */
interface Node {
  type: "audio" | "text";
  /** Undefined for the pipeline's own inputs. */
  input?: string;
}

/** The adapters that can run on the device. Checks pipelines against them. */
export class AdapterRegistry {
  readonly #registrations: ReadonlyMap<string, AdapterRegistration>;

  constructor(registrations: Record<string, AdapterRegistration>) {
    this.#registrations = new Map(Object.entries(registrations));
  }

  registration(adapterId: string): AdapterRegistration {
    const registration = this.#registrations.get(adapterId);
    if (!registration) throw new Error("offline_adapterUnavailable");
    return registration;
  }

  modelsFor(adapterId: string): readonly string[] {
    return this.registration(adapterId).modelIds;
  }

  /** The ids of all models that the pipeline needs, without duplicates. Throws if the pipeline is invalid. */
  models(pipeline: LinguisticPipeline): string[] {
    this.validate(pipeline);
    return [...new Set(adapterStages(pipeline).flatMap(({ adapter }) => this.modelsFor(adapter)))];
  }

  validate({ inputs, stages, outputs }: LinguisticPipeline): void {
    const nodes = new Map<string, Node>();
    // Inputs and stages share one set of ids, so a stage can't be named like an input either.
    const add = (id: string, node: Node) => {
      if (nodes.has(id)) throw invalidPipeline();
      nodes.set(id, node);
    };
    for (const { id, type } of inputs) add(id, { type });
    for (const { id, input, execution, adapter, outputType } of stages) {
      add(id, { type: outputType, input });
      if (execution !== "offline") throw invalidPipeline();
      if (adapter === SOURCE_ATTRIBUTION && outputType !== "text") throw invalidPipeline();
    }
    // Needs the complete map, because a stage may name one that comes later in the list.
    for (const stage of stages) {
      this.#checkStage(stage, nodes.get(stage.input));
      pathFrom(stage.id, nodes);
    }
    // Has to come before the paths are followed, since `pathFrom` passes over unknown ids without
    // an error. An input of the pipeline isn't accepted as an output.
    if (!outputs.every((id) => stages.some((stage) => stage.id === id))) throw invalidPipeline();
    // Everything must lead to an output. If text feeds a translator and that feeds a synthesizer,
    // but only the translator is an output, 2 of 3 nodes are used and the pipeline is refused.
    const used = new Set(outputs.flatMap((id) => pathFrom(id, nodes)));
    if (used.size !== nodes.size) throw invalidPipeline();
  }

  /** Creates one adapter for each id; stages with the same id share it. If one fails, all others are disposed. */
  async initialize(
    pipeline: LinguisticPipeline,
    context: Omit<AdapterContext, "stage">,
  ): Promise<Map<string, OfflineAdapter>> {
    this.validate(pipeline);
    const adapters = new Map<string, OfflineAdapter>();
    try {
      for (const stage of adapterStages(pipeline)) {
        // A shared adapter is created with the first stage that names it; later stages don't reach
        // `create`.
        if (adapters.has(stage.adapter)) continue;
        const { capability, create } = this.registration(stage.adapter);
        const adapter = await create({ ...context, stage });
        // Stored before its capability is checked, so that an adapter of the wrong kind is
        // disposed too.
        adapters.set(stage.adapter, adapter);
        if (adapter.capability !== capability) throw invalidPipeline();
      }
      return adapters;
    } catch (error) {
      // Waits for all to settle, so a rejected `dispose` neither keeps the others waiting
      // unfinished nor replaces the original error.
      await Promise.allSettled([...adapters.values()].map((adapter) => adapter.dispose()));
      throw error;
    }
  }

  #checkStage(stage: PipelineStage, source: Node | undefined): void {
    if (!source) throw invalidPipeline();
    // Attribution takes text and gives text. Its output type has already been checked in
    // `validate`.
    if (stage.adapter === SOURCE_ATTRIBUTION) {
      if (source.type !== "text") throw invalidPipeline();
      return;
    }
    const { capability, validate } = this.registration(stage.adapter);
    const { input, output } = capabilityIo[capability];
    if (source.type !== input || stage.outputType !== output) throw invalidPipeline();
    validate(stage);
  }
}

const adapterStages = ({ stages }: LinguisticPipeline) =>
  stages.filter(({ adapter }) => adapter !== SOURCE_ATTRIBUTION);

/** The node and everything it depends on. Throws on a circular dependency. */
function pathFrom(id: string, nodes: ReadonlyMap<string, Node>): string[] {
  const path = new Set<string>();
  // A node has at most one input, so the way back is a single chain. It ends at an input of the
  // pipeline, whose own `input` is undefined, or at an unknown id.
  for (let at: string | undefined = id; at !== undefined; at = nodes.get(at)?.input) {
    if (path.has(at)) throw invalidPipeline();
    if (nodes.has(at)) path.add(at);
  }
  return [...path];
}
