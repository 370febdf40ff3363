import type { InteractionContext } from "./InteractionContext";
import type { ConversationSegment } from "./segments/ConversationSegment";

/** Gives the phone its say: in the order of the conversation, and never while somebody speaks. */
export class Speaking {
  /** After an interruption the phone keeps quiet until somebody speaks. */
  awaitsNewSpeech = false;
  /** The phone speaks or is about to. What it hears meanwhile doesn't count. */
  isSuppressing = false;
  readonly #interaction: InteractionContext;
  #isRequested = false;
  #running?: Promise<void>;
  #interruptions = 0;

  constructor(interaction: InteractionContext) {
    this.#interaction = interaction;
  }

  /** Speaks what is ready, and has the phone listen again once there is nothing more to say. */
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

  /** Of an automatic conversation: it goes on with the next speaker. */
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
    return !isOver && !hearing?.isSpeaking && !hearing?.isQuieting;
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
        items: this.#whatToSay(),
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
    if (!hearing || this.#hasMoreToSay()) return lab.conversation.publish({ phase: "processing" });
    try {
      // Something to be heard again may have been asked for meanwhile.
      await hearing.reopen(() => isCurrent() && !this.#isRequested);
    } catch {
      if (isCurrent()) lab.fail(this.#interaction, "Unable to resume listening. Start again.");
    }
  }

  /** What will be spoken but isn't ready yet holds back all that was said later. */
  #whatToSay() {
    const { turns, speech, conversation } = this.#interaction.lab;
    if (this.awaitsNewSpeech) return [];
    return conversation.segments.map((segment) => ({
      segmentId: segment.segmentId,
      isBlocked:
        this.#isAwaited(segment) ||
        (speech.has(segment.segmentId) && !turns.hasEnded(segment.turnId)),
    }));
  }

  #hasMoreToSay(): boolean {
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

  /** It will be spoken once it is translated. */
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
