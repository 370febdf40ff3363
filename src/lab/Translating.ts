import type { PipelineOperation } from "#/offline/contract/PipelineOperation";
import type { StageValue } from "#/offline/contract/stageOutput";
import { clock, orNothingAfter } from "#/platform/scheduling/clock";
import type { InteractionContext } from "./InteractionContext";
import { LateWork } from "./LateWork";
import { PipelineSelector } from "./pipelines/PipelineSelector";
import { leaveUnfinished } from "./segments/breakOff";
import { resolvedSegmentLanguage, type ConversationSegment } from "./segments/ConversationSegment";

/** Then the segment is marked as incomplete, and the next turn starts. Models on the device may take longer. */
const LONGEST_WORK_MS = 10_000;

/** Has segments translated while they grow, and speech made of the final ones. */
export class Translating {
  readonly #interaction: InteractionContext;
  /** By segment id. */
  readonly #operations = new Map<string, PipelineOperation>();
  readonly #work = new Set<Promise<void>>();

  constructor(interaction: InteractionContext) {
    this.#interaction = interaction;
  }

  /** Completes when the segment is done, or was replaced by a newer wording. */
  async translate(segment: ConversationSegment, operation?: PipelineOperation): Promise<void> {
    const work = this.#translate(segment, operation);
    this.#work.add(work);
    await work;
    this.#work.delete(work);
  }

  /** Completes when all that is being worked on now is done. */
  async settled(): Promise<void> {
    await Promise.all(this.#work);
  }

  /** Cancels the work on these segments. */
  retire(segmentIds: string[]): void {
    for (const segmentId of segmentIds) {
      this.#operations.get(segmentId)?.cancel();
      this.#operations.delete(segmentId);
    }
  }

  cancelAll(): void {
    this.retire([...this.#operations.keys()]);
  }

  /** Has speech made of a segment's text or translation, by its operation or else by a new one. */
  prepareSpeech(
    segment: ConversationSegment,
    playSource: boolean,
    operation?: PipelineOperation,
  ): void {
    const { lab, session } = this.#interaction;
    const { text, language } = spokenPart(segment, playSource);
    lab.speech.prepare(
      segment.segmentId,
      this.cacheKey(segment, playSource),
      async (push, signal) => {
        const make = async (work: PipelineOperation, stage: string) => {
          for (const piece of await this.#audioOf(work, stage, signal)) push(piece);
          return work.output(stage);
        };
        const makeAnew = () => {
          const value = { text, language, final: true };
          const work = lab.executor.submitInput(session!, { inputId: "replay", value });
          return make(work, "replaySynthesizer");
        };
        const { value } = operation
          ? await make(operation, "synthesizer").catch((error: unknown) => {
              // The operation was replaced because the speaker was corrected. The text is the same, so it is still played.
              if (operation.cancelled && !signal.aborted) return makeAnew();
              throw error;
            })
          : await makeAnew();
        if (signal.aborted) return;
        this.#change(segment, ({ latencies }) => ({
          latencies: {
            ...latencies,
            ...value.latencies,
            runtime: latencies?.runtime ?? value.latencies?.runtime,
          },
        }));
      },
    );
  }

  /** Equal keys stand for equal speech. */
  cacheKey(segment: ConversationSegment, playSource: boolean): string {
    const { executionMode } = this.#interaction;
    const { text, language } = spokenPart(segment, playSource);
    const pipeline = PipelineSelector.select({ purpose: "synthesis", executionMode });
    return JSON.stringify([pipeline, language, text]);
  }

  async #translate(segment: ConversationSegment, operation?: PipelineOperation): Promise<void> {
    const { lab, session, settings, speaking } = this.#interaction;
    const { segmentId, turnId } = segment;
    this.retire([segmentId]);
    if (!session || !resolvedSegmentLanguage(segment.language)) {
      operation?.cancel();
      if (!session || !segment.sourceFinal) return;
      this.#change(segment, () => ({ committed: true }));
      return speaking.speak();
    }
    if (operation) this.#operations.set(segmentId, operation);
    try {
      const value =
        settings.mode === "translate" ? await this.#translationOf(segment, operation) : undefined;
      if (!this.#isCurrent(segment)) return;
      if (settings.mode === "translate" && (!value?.text.trim() || !value.language))
        throw new Error("Invalid translation output");

      const isInterrupted = lab.turns.isInterrupted(turnId);
      this.#change(segment, ({ latencies }) => ({
        ...(value && {
          translation: { text: value.text, language: value.language! },
          latencies: { ...latencies, ...value.latencies },
        }),
        committed: segment.sourceFinal,
        ...(isInterrupted && { playback: "interrupted" }),
      }));
      if (isInterrupted) operation?.cancel();
      else if (segment.sourceFinal && settings.automaticPlayback)
        this.prepareSpeech(lab.conversation.find(segmentId)!, !value, operation);
      await speaking.speak();
    } catch (error) {
      // The hub has announced a newer text, which may still be on its way.
      const isReplaced = !!operation?.cancelled;
      if (isReplaced && segment.sourceFinal)
        await lab.conversation.until(() => !this.#isCurrent(segment), LONGEST_WORK_MS);
      if (!this.#isCurrent(segment) || (isReplaced && !segment.sourceFinal)) return;
      if (segment.input === "typed" || !(isReplaced || error instanceof LateWork))
        return lab.fail(this.#interaction, error);
      operation?.cancel();
      this.#change(segment, leaveUnfinished);
      await speaking.speak();
    } finally {
      if (this.#operations.get(segmentId) === operation) this.#operations.delete(segmentId);
    }
  }

  async #translationOf(
    { sourceFinal }: ConversationSegment,
    operation: PipelineOperation | undefined,
  ): Promise<StageValue | undefined> {
    const output = operation?.output("translator");
    if (!output || !sourceFinal || !this.#isOnline) return (await output)?.value;
    const inTime = await orNothingAfter(clock, LONGEST_WORK_MS, output);
    if (!inTime) throw new LateWork();
    return inTime.value;
  }

  /** The speech of a long text may take longer, as long as further pieces arrive. */
  async #audioOf(
    operation: PipelineOperation,
    stage: string,
    signal: AbortSignal,
  ): Promise<Uint8Array[]> {
    const audio = operation.audio(stage, signal);
    while (this.#isOnline) {
      const { audioBytes } = operation;
      const inTime = await orNothingAfter(clock, LONGEST_WORK_MS, audio);
      if (inTime) return inTime;
      if (operation.audioBytes === audioBytes) throw new LateWork();
    }
    return audio;
  }

  get #isOnline(): boolean {
    return this.#interaction.executionMode === "online";
  }

  /** The segment hasn't been replaced by a newer revision. */
  #isCurrent({ segmentId, revision }: ConversationSegment): boolean {
    const { isOver, lab } = this.#interaction;
    return !isOver && lab.conversation.find(segmentId)?.revision === revision;
  }

  #change(
    segment: ConversationSegment,
    changeOf: (shown: ConversationSegment) => Partial<ConversationSegment>,
  ): void {
    if (!this.#isCurrent(segment)) return;
    this.#interaction.lab.conversation.change(
      (shown) => shown.segmentId === segment.segmentId && changeOf(shown),
    );
  }
}

function spokenPart({ translation, sourceText, language }: ConversationSegment, isSource: boolean) {
  if (translation && !isSource) return translation;
  return { text: sourceText, language: resolvedSegmentLanguage(language) };
}
