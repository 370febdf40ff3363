import type { InteractionContext } from "./InteractionContext";
import type { ConversationSegment } from "./segments/ConversationSegment";

/** Plays the translations in the order of the conversation, never while somebody speaks. */
export class Speaking {
  /** After an interruption nothing is played until the next speech. */
  awaitsNewSpeech = false;
  /** The phone speaks or is about to, so the sound of its microphone isn't used. */
  isSuppressing = false;
  readonly #interaction: InteractionContext;
  #isRequested = false;
  #running?: Promise<void>;
  #interruptions = 0;

  constructor(interaction: InteractionContext) {
    this.#interaction = interaction;
  }

  /** Plays what is ready, and starts the next turn once nothing is left to play. */
  speak(): Promise<void> {
    this.#isRequested = true;
    if (!this.#running && this.#maySpeak()) this.#running = this.#speakOn();
    return this.#running ?? Promise.resolve();
  }

  async suppress(): Promise<void> {
    if (this.isSuppressing) return;
    this.isSuppressing = true;
    await this.#interaction.lab.audio.suppress();
  }

  /** Stops the playback of an automatic conversation, which goes on with the next turn. */
  interrupt(): void {
    const { lab, replayed } = this.#interaction;
    const playing = lab.conversation.segments.find(({ playback }) => playback === "playing");
    if (!playing) return;
    this.#interruptions += 1;
    this.awaitsNewSpeech = true;
    this.#interaction.replayed = undefined;
    const unheard = lab.conversation.segments.filter(
      ({ turnId, segmentId }) => turnId === playing.turnId || replayed?.has(segmentId),
    );
    for (const { turnId } of unheard) lab.turns.interrupt(turnId);
    lab.speech.cancel(unheard.map(({ segmentId }) => segmentId));
    lab.conversation.change(
      (segment) =>
        unheard.includes(segment) && segment.playback !== "played" && { playback: "interrupted" },
    );
    lab.speech.cancelPlayback().then(
      () => this.speak(),
      () => lab.fail(this.#interaction),
    );
  }

  #maySpeak(): boolean {
    const { isOver, hearing } = this.#interaction;
    return !isOver && !hearing?.isSpeaking && !hearing?.isMuting;
  }

  async #speakOn(): Promise<void> {
    while (this.#isRequested && this.#maySpeak()) {
      this.#isRequested = false;
      await this.#speakReady(this.#currentRun());
    }
    this.#running = undefined;
  }

  async #speakReady(isCurrent: () => boolean): Promise<void> {
    const { lab, hearing, isManual } = this.#interaction;
    try {
      await lab.speech.playReady({
        items: this.#playableItems(),
        isWanted: () => isCurrent() && !hearing?.isSpeaking,
        beforeEach: async () => {
          if (!hearing?.isSpeaking) await this.suppress();
        },
      });
    } catch {
      const message = "Playback failed. Committed text has been kept.";
      if (isCurrent()) lab.fail(this.#interaction, message);
    }
    if (!isCurrent() || isManual || !this.isSuppressing) return;
    if (hearing?.closing || this.#isRequested) return;
    if (!hearing || this.#hasMoreToPlay()) return lab.conversation.publish({ phase: "processing" });
    try {
      // A replay may have been requested meanwhile.
      await hearing.reopen(() => isCurrent() && !this.#isRequested);
    } catch {
      if (isCurrent()) lab.fail(this.#interaction, "Unable to resume listening. Start again.");
    }
  }

  /** Speech that isn't ready yet blocks that of all later segments. */
  #playableItems() {
    const { turns, speech, conversation } = this.#interaction.lab;
    if (this.awaitsNewSpeech) return [];
    return conversation.segments.map((segment) => ({
      segmentId: segment.segmentId,
      isBlocked:
        this.#isAwaited(segment) ||
        (speech.has(segment.segmentId) && !turns.hasEnded(segment.turnId)),
    }));
  }

  #hasMoreToPlay(): boolean {
    const { lab, replayed } = this.#interaction;
    const { turns, speech, conversation } = lab;
    if (this.awaitsNewSpeech) return false;
    return (
      !!replayed?.size ||
      conversation.segments.some(
        (segment) =>
          turns.hasEnded(segment.turnId) &&
          (speech.has(segment.segmentId) || this.#isAwaited(segment)),
      )
    );
  }

  /** It will be played once it is translated. */
  #isAwaited({ turnId, committed, lacks }: ConversationSegment): boolean {
    const { lab, settings } = this.#interaction;
    const { turns } = lab;
    const isToBeSpoken =
      settings.automaticPlayback && turns.isCurrent(turnId) && !turns.isInterrupted(turnId);
    return isToBeSpoken && !committed && !lacks;
  }

  #currentRun(): () => boolean {
    const run = this.#interruptions;
    return () => !this.#interaction.isOver && run === this.#interruptions;
  }
}
