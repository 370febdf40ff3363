import { Watched } from "#/platform/Watched";
import { clock, orNothingAfter } from "#/platform/scheduling/clock";
import { Deferred } from "#/platform/scheduling/Deferred";
import { initialState, type OrchestratorState } from "./orchestratorContract";
import { ConversationBubbles } from "./segments/ConversationBubbles";
import type { ConversationSegment } from "./segments/ConversationSegment";

/** All that was said and typed so far, as it is shown. */
export class Conversation {
  readonly state = new Watched(initialState);
  readonly #bubbles = new ConversationBubbles();

  get segments(): ConversationSegment[] {
    return this.state.get().segments;
  }

  find(segmentId: string): ConversationSegment | undefined {
    return this.segments.find((segment) => segment.segmentId === segmentId);
  }

  publish(change: Partial<OrchestratorState>): void {
    const segments = change.segments && this.#bubbles.update(change.segments);
    this.state.set({ ...this.state.get(), ...change, ...(segments && { segments }) });
  }

  /** Changes some of the segments, and the rest of the state with them. */
  change(
    changeOf: (segment: ConversationSegment) => Partial<ConversationSegment> | undefined | false,
    rest: Partial<OrchestratorState> = {},
  ): void {
    const segments = this.segments.map((segment) => {
      const change = changeOf(segment);
      return change ? { ...segment, ...change } : segment;
    });
    this.publish({ ...rest, segments });
  }

  /** Completes once the condition holds, at the latest after `limitMs`. */
  async until(holds: () => boolean, limitMs: number): Promise<void> {
    const holding = new Deferred();
    const check = () => holds() && holding.resolve();
    const unsubscribe = this.state.subscribe(check);
    check();
    await orNothingAfter(clock, limitMs, holding.promise);
    unsubscribe();
  }

  /** Later segments get new bubbles. */
  closeBubbles(): void {
    this.#bubbles.close();
  }

  clear(): void {
    this.#bubbles.clear();
    this.publish({ segments: [] });
  }
}
