import type {
  ExecutionMode,
  LabSessionSettings,
  LinguisticInputType,
} from "#/offline/contract/labSettings";
import type { LinguisticPipeline } from "#/offline/contract/pipeline";
import type { SessionIdentity } from "#/offline/contract/pipelineExecutor";
import type { Hearing } from "./Hearing";
import type { InteractionContext, Lab } from "./InteractionContext";
import { Speaking } from "./Speaking";
import { Translating } from "./Translating";
import { WritingDown } from "./WritingDown";

interface InteractionOptions {
  settings: LabSessionSettings;
  executionMode: ExecutionMode;
  input: LinguisticInputType;
  pipeline: LinguisticPipeline;
}

/**
 * A conversation, a single turn or a replay, from its start to its end. Asynchronous work for it checks `isOver`
 * after each `await`, and stops if so.
 */
export class Interaction implements InteractionContext {
  isOver = false;
  session?: SessionIdentity;
  /** Only of spoken interactions. */
  hearing?: Hearing;
  /** A typed text whose language isn't known yet. */
  pendingText?: string;
  /** Segments of a replayed bubble that haven't been played yet. */
  replayed?: Set<string>;

  readonly lab: Lab;
  readonly settings: LabSessionSettings;
  readonly executionMode: ExecutionMode;
  readonly input: LinguisticInputType;
  readonly pipeline: LinguisticPipeline;
  /** It has a single turn, which the speaker ends with a button. */
  readonly isManual: boolean;

  readonly writing = new WritingDown(this);
  readonly translating = new Translating(this);
  readonly speaking = new Speaking(this);

  constructor(lab: Lab, { settings, executionMode, input, pipeline }: InteractionOptions) {
    this.lab = lab;
    this.settings = settings;
    this.executionMode = executionMode;
    this.input = input;
    this.pipeline = pipeline;
    this.isManual = pipeline.turnResolver?.adapter === "manual-turn-resolver";
  }

  async openSession(): Promise<void> {
    const { executor } = this.lab;
    const session = await executor.initializeSession({
      settings: this.settings,
      pipeline: this.pipeline,
      onTranscription: (result, operation) => this.writing.write(result, operation),
      onFailure: (error) => this.lab.fail(this, error),
      onSilence: (isLineSlow) => {
        const { conversation } = this.lab;
        if (this.isOver || conversation.state.get().isLineSlow === isLineSlow) return;
        conversation.publish({ isLineSlow });
        if (isLineSlow) this.hearing?.askForUnwritten();
      },
      resolveTranscription: (result) => this.writing.resolveLanguage(result),
    });
    if (this.isOver) await executor.cancelSession(session);
    else this.session = session;
  }

  close(): void {
    this.isOver = true;
    this.hearing?.stop();
    this.translating.cancelAll();
  }
}
