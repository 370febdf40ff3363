import type { ExecutionMode } from "#/offline/contract/labSettings";
import { SOURCE_ATTRIBUTION, type LinguisticPipeline } from "#/offline/contract/pipeline";
import {
  isSameSession,
  type InputSubmission,
  type PipelineExecutor,
  type SessionIdentity,
  type SessionOpening,
} from "#/offline/contract/pipelineExecutor";
import type { PipelineOperation } from "#/offline/contract/PipelineOperation";

interface ActiveSession {
  executor: PipelineExecutor;
  /** Undefined while the session is opening. */
  identity?: SessionIdentity;
}

/** Makes a new executor for each session. */
type ExecutorFactories = Record<ExecutionMode, () => PipelineExecutor>;

function executionOf({ stages }: LinguisticPipeline): ExecutionMode {
  const modes = new Set(
    stages
      .filter(({ adapter }) => adapter !== SOURCE_ATTRIBUTION)
      .map(({ execution }) => execution),
  );
  const [mode] = modes;
  if (!mode || modes.size > 1) throw new Error("execution_invalidPipeline");
  return mode;
}

/** Runs each session in the backend or on the device, as its pipeline says. */
export class SelectedPipelineExecutor implements PipelineExecutor {
  #active?: ActiveSession;
  #cancelling?: Promise<void>;
  readonly #factories: ExecutorFactories;

  constructor(factories: ExecutorFactories) {
    this.#factories = factories;
  }

  async initializeSession(opening: SessionOpening): Promise<SessionIdentity> {
    if (this.#active || this.#cancelling) throw new Error("execution_sessionActive");
    const executor = this.#factories[executionOf(opening.pipeline)]();
    const active: ActiveSession = { executor };
    this.#active = active;
    try {
      const identity = await executor.initializeSession(opening);
      if (this.#active !== active) {
        await executor.cancelSession(identity);
        throw new Error("execution_cancelled");
      }
      active.identity = identity;
      return identity;
    } catch (error) {
      if (this.#active === active) this.#active = undefined;
      throw error;
    }
  }

  submitInput(identity: SessionIdentity, submission: InputSubmission): PipelineOperation {
    return this.#executor(identity).submitInput(identity, submission);
  }
  async appendAudio(identity: SessionIdentity, chunk: string): Promise<void> {
    await this.#executor(identity).appendAudio(identity, chunk);
  }
  async completeTranscriptionInput(identity: SessionIdentity): Promise<boolean> {
    return this.#executor(identity).completeTranscriptionInput(identity);
  }
  async resumeTranscription(identity: SessionIdentity): Promise<void> {
    await this.#executor(identity).resumeTranscription(identity);
  }

  async cancelSession(identity?: SessionIdentity): Promise<void> {
    if (this.#cancelling) return this.#cancelling;
    const active = this.#active;
    const isOther = identity && active?.identity && !isSameSession(identity, active.identity);
    if (!active || isOther) return;
    this.#active = undefined;
    this.#cancelling = active.executor.cancelSession(identity).finally(() => {
      this.#cancelling = undefined;
    });
    await this.#cancelling;
  }

  #executor(identity: SessionIdentity): PipelineExecutor {
    const active = this.#active;
    if (!active?.identity || !isSameSession(active.identity, identity))
      throw new Error("execution_sessionUnavailable");
    return active.executor;
  }
}
