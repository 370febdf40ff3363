import { Deferred } from "#/platform/scheduling/Deferred";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import type { Interaction } from "./Interaction";
import { AudioInputStream } from "./turns/AudioInputStream";
import { createTurnResolver, type TurnResolver } from "./turns/turnResolver";
import type { TranscriptionResult } from "#/offline/contract/pipelineExecutor";

const SILENCE_STEP_MS = 100;
const LAST_WORDS_LIMIT_MS = 1500;

/** What people say, from the microphone to whoever recognises it, turn by turn. */
export class Hearing {
  /** Between the end of a turn and the moment when all of it is written down. */
  closing?: Promise<void>;
  /** The microphone is being closed. */
  isQuieting = false;
  readonly #interaction: Interaction;
  readonly #resolver: TurnResolver;
  readonly #stream: AudioInputStream;
  readonly #connected = new Deferred();
  /** The recogniser takes nothing until it is told to go on. */
  #isPaused = false;
  /** The phone says that it listens, and hears itself. */
  #isCueHeard = true;

  constructor(interaction: Interaction) {
    const { pipeline, settings, lab } = interaction;
    this.#interaction = interaction;
    this.#resolver = createTurnResolver(pipeline, settings.silenceTimeoutMs);
    this.#stream = new AudioInputStream((failure) => lab.fail(interaction, failure));
  }

  get isSpeaking(): boolean {
    return this.#resolver.isSpeaking;
  }

  /** Some speak too softly for the microphone alone to notice, and want an answer too. */
  observeWords(turnId: string): void {
    const { lab, speaking } = this.#interaction;
    const isOpen = turnId === lab.turns.current && !lab.turns.hasEnded(turnId);
    if (!isOpen || speaking.isSuppressing) return;
    this.#resolver.observeWords();
    speaking.awaitsNewSpeech = false;
  }

  observeSpeaker(result: TranscriptionResult): boolean {
    return this.#resolver.observeSpeakerEvidence(result);
  }

  /** What is said from now on waits until somebody recognises it. */
  async listen(): Promise<void> {
    const { lab, settings, isManual, speaking } = this.#interaction;
    await lab.audio.start({
      onChunk: this.#hear,
      detectSpeech: settings.excludeNoiseFromTurnSilence && !isManual,
      onFailure: (error) => lab.fail(this.#interaction, error),
    });
    this.#isCueHeard = false;
    this.#stream.monitor(() => !this.closing && !speaking.isSuppressing);
  }

  /** The session is open. */
  connect(): void {
    const { lab, session } = this.#interaction;
    if (session) this.#stream.connect((audio) => lab.executor.appendAudio(session, audio));
    this.#connected.resolve();
  }

  /** Completes when all that was said is translated and spoken. A turn ended by hand is the last one. */
  async finishTurn(withCue = false): Promise<void> {
    const interaction = this.#interaction;
    const { lab, isManual, speaking, translating } = interaction;
    try {
      this.closing ??= this.#closeInput().finally(() => {
        this.closing = undefined;
      });
      await this.closing;
      void speaking.speak();
      await translating.settled();
      if (isManual) await lab.speech.waitForPreparation();
      await speaking.speak();
      if (isManual) lab.end(interaction, withCue);
    } catch (error) {
      lab.fail(interaction, error);
    }
  }

  /** Listens to the next turn. */
  async reopen(isWanted: () => boolean): Promise<void> {
    const { lab, session, speaking } = this.#interaction;
    if (this.#isPaused && session) await lab.executor.resumeTranscription(session);
    this.#isPaused = false;
    if (!isWanted()) return;
    this.#stream.resetCaptureClock();
    this.#isCueHeard = true;
    speaking.isSuppressing = false;
    await lab.audio.suppress(false);
    this.#isCueHeard = false;
    // The turn can have been ended by hand during the cue.
    if (isWanted() && !speaking.isSuppressing)
      lab.conversation.publish({ phase: "listening", turnSilence: undefined });
  }

  stop(): void {
    this.#resolver.finishTurn();
    this.#stream.stop();
    this.#connected.resolve();
  }

  readonly #hear = (chunk: Uint8Array, speech?: boolean): void => {
    const { isOver, lab, speaking } = this.#interaction;
    if (isOver || speaking.isSuppressing) return;
    const { audio, hasSpeech, hasEnded } = this.#resolver.accept(
      chunk,
      this.#isCueHeard ? false : speech,
    );
    this.#showSilence(this.#resolver.silenceRemainingMs);
    if (audio.length > 0 && lab.turns.hasEnded(lab.turns.current))
      lab.turns.begin(this.#stream.offsetMs);
    if (hasSpeech) speaking.awaitsNewSpeech = false;
    if (this.#stream.accept(audio) && hasEnded) void this.finishTurn();
  };

  #showSilence(milliseconds: number | undefined): void {
    if (milliseconds === undefined) return;
    const { conversation } = this.#interaction.lab;
    const timeoutMs = this.#interaction.settings.silenceTimeoutMs;
    const remainingMs = Math.min(
      Math.ceil(milliseconds / SILENCE_STEP_MS) * SILENCE_STEP_MS,
      timeoutMs,
    );
    if (conversation.state.get().turnSilence?.remainingMs !== remainingMs)
      conversation.publish({ turnSilence: { remainingMs, timeoutMs } });
  }

  async #closeInput(): Promise<void> {
    const interaction = this.#interaction;
    const { lab, isManual, speaking, translating } = interaction;
    const { turns, conversation } = lab;
    // Before the microphone is open there is no turn to end, and nobody is listened to yet.
    const isHeard = isManual || this.#stream.offsetMs > 0;
    if (this.#isPaused || !isHeard) return;
    if (isManual) conversation.publish({ phase: "processing" });
    else this.#showSilence(0);
    this.isQuieting = true;
    // The end of the last word is still in the microphone.
    if (isManual) await lab.audio.finishListening();
    if (interaction.isOver) return;
    this.#resolver.finishTurn();
    turns.end(turns.current);
    await speaking.suppress();
    this.isQuieting = false;
    void speaking.speak();

    await this.#connected.promise;
    await this.#stream.flush();
    if (interaction.isOver || !interaction.session) return;
    this.#isPaused = true;
    await lab.executor.completeTranscriptionInput(interaction.session);
    await this.#awaitLastWords();
    if (interaction.isOver) return;
    conversation.closeBubbles();
    const written = lab.segments.retireDrafts(conversation.segments, turns.settle());
    translating.retire(written.removedIds);
    conversation.publish({ segments: written.segments });
  }

  /** All was recognised, but the final wording of a sentence can still be on its way. */
  async #awaitLastWords(): Promise<void> {
    const { conversation, turns } = this.#interaction.lab;
    const written = new Deferred();
    const check = () => {
      const isDraft = ({ sourceFinal, turnId }: (typeof conversation.segments)[number]) =>
        !sourceFinal && turns.isCurrent(turnId);
      if (this.#interaction.isOver || !conversation.segments.some(isDraft)) written.resolve();
    };
    const unsubscribe = conversation.state.subscribe(check);
    check();
    await withinLimit(written.promise, LAST_WORDS_LIMIT_MS).catch(() => {
      // Then they were replaced by others.
    });
    unsubscribe();
  }
}
