import { SpeechMeter } from "#/hands_free/listening/SpeechMeter";
import type { TranscriptionResult } from "#/offline/contract/pipelineExecutor";
import { BYTES_PER_MS, loudnessOf, SHORTEST_WORD_MS } from "#/platform/pcm/samples";
import { Deferred } from "#/platform/scheduling/Deferred";
import { wait } from "#/platform/scheduling/wait";
import type { InteractionContext } from "./InteractionContext";
import { leaveUnfinished } from "./segments/breakOff";
import type { ConversationSegment } from "./segments/ConversationSegment";
import { AudioInputStream } from "./turns/AudioInputStream";
import { createTurnResolver } from "./turns/createTurnResolver";
import type { TurnResolver } from "./turns/turnResolver";

const STEP_MS = 100;
/** A recogniser may need so long for the last text of a turn. */
const LAST_TEXT_LIMIT_MS = 5000;
/** The last text may come this much later than those before it. */
const FURTHER_TEXT_MS = 250;
/** How exactly a recogniser tells where in the audio a text lies. */
const TEXT_END_MS = 300;
/** Longer than the pause in "No, it hurts." */
const JUST_BEFORE_MS = 400;

/** What people say, from the microphone to whoever recognises it, turn by turn. */
export class Hearing {
  /** Between the end of a turn and the moment when all of it is written down. */
  closing?: Promise<void>;
  /** The microphone is being closed. */
  isQuieting = false;
  readonly #interaction: InteractionContext;
  readonly #resolver: TurnResolver;
  readonly #stream: AudioInputStream;
  readonly #connected = new Deferred();
  readonly #meter = new SpeechMeter();
  /** The recogniser takes nothing until it is told to go on. */
  #isPaused = false;
  /** The cue sounds, or its echo. People are heard beside it, but its own loudness isn't speech. */
  #isCueing = true;
  /** When the microphone was closed. */
  #closedAt = Infinity;
  /** The longest time so far from a sound to its text. */
  #lateMs = 750;
  /** What was said since the last text, and where in the audio it ended. */
  #unwritten = { ms: 0, endMs: 0 };
  /**
   * Where in the audio a turn ended and the next one began. A text that begins there is half a sentence, since nothing was
   * heard in between. Without this, 85 of 600 sentences in the ward bench are translated by half.
   */
  #cut = { fromMs: 0, toMs: 0 };

  constructor(interaction: InteractionContext) {
    const { pipeline, settings, lab } = interaction;
    this.#interaction = interaction;
    this.#resolver = createTurnResolver(pipeline, settings.silenceTimeoutMs);
    this.#stream = new AudioInputStream((failure) => lab.fail(interaction, failure));
  }

  get isSpeaking(): boolean {
    return this.#resolver.isSpeaking;
  }

  /** The phone is to speak while a sentence is being written down: it doesn't count, and its speaker is asked to repeat it. */
  cutOff(): void {
    const { turns } = this.#interaction.lab;
    if (this.#drafts().length === 0) return;
    turns.cutOff(turns.current);
    this.#askAgain(true);
  }

  /** The recogniser has been silent for a while. A turn that is ended by hand checks this at its end. */
  tellUnwritten(): void {
    if (!this.#interaction.isManual && !this.#isAllWritten()) this.#askAgain(true);
  }

  /** Returns false for a text that doesn't count. */
  observeText({ text, final, offsetMs, durationMs }: TranscriptionResult, turnId: string): boolean {
    const { lab, speaking } = this.#interaction;
    if (final) this.#meter.noteText();
    const endMs = offsetMs + durationMs;
    const closedMs = Math.max(0, Date.now() - this.#closedAt);
    this.#lateMs = Math.max(this.#lateMs, this.#stream.offsetMs + closedMs - endMs);
    if (endMs + TEXT_END_MS >= this.#unwritten.endMs) this.#unwritten.ms = 0;
    if (!text.trim()) return false;
    if (offsetMs >= this.#cut.fromMs && offsetMs < this.#cut.toMs) {
      this.#askAgain(true);
      return false;
    }
    const isOpen = turnId === lab.turns.current && !lab.turns.hasEnded(turnId);
    if (!isOpen || speaking.isSuppressing) return true;
    this.#askAgain(false);
    // Also starts the turn of somebody who speaks too softly to be noticed by loudness.
    const endedAgoMs = Math.max(0, this.#stream.offsetMs - endMs);
    const isLoud = this.#meter.quietMs < endedAgoMs + TEXT_END_MS;
    this.#resolver.observeWords({ endedAgoMs, isPartial: !final, isLoud });
    speaking.awaitsNewSpeech = false;
    return true;
  }

  observeSpeaker(result: TranscriptionResult): boolean {
    return this.#resolver.observeSpeakerEvidence(result);
  }

  /** What is said from now on waits until somebody recognises it. */
  async listen(): Promise<void> {
    const { lab, settings, isManual, speaking } = this.#interaction;
    await lab.audio.start({
      onChunk: this.#hear,
      onOverheard: (ms, level) => void this.#meter.overhear(ms, level),
      detectSpeech: settings.excludeNoiseFromTurnSilence && !isManual,
      onFailure: (error) => lab.fail(this.#interaction, error),
    });
    this.#isCueing = false;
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
    // A turn that was ended by hand meanwhile is settled first.
    if (!isWanted() || this.closing) return;
    if (this.#isPaused && session) await lab.executor.resumeTranscription(session);
    this.#isPaused = false;
    if (!isWanted()) return;
    this.#stream.resetCaptureClock();
    speaking.isSuppressing = false;
    await lab.audio.listenAgain(() => {
      if (!isWanted() || speaking.isSuppressing) return;
      this.#isCueing = true;
      // Then the next words may be the rest of a sentence that began before.
      const isSpeaking = this.#meter.quietMs < JUST_BEFORE_MS;
      this.#cut.toMs = this.#stream.offsetMs + (isSpeaking ? TEXT_END_MS : 0);
      lab.conversation.publish({ phase: "listening", turnSilence: undefined });
    });
    this.#isCueing = false;
  }

  stop(): void {
    this.#resolver.finishTurn();
    this.#stream.stop();
    this.#connected.resolve();
  }

  readonly #hear = (chunk: Uint8Array, speech?: boolean): void => {
    const { isOver, lab, speaking } = this.#interaction;
    if (isOver || speaking.isSuppressing) return;
    const ms = chunk.length / BYTES_PER_MS;
    const isCueing = this.#isCueing;
    const isLoud = !isCueing && this.#meter.hear(ms, loudnessOf(chunk));
    const isSpeech = isLoud ? speech : !!speech && !isCueing;
    const { audio, hasSpeech, hasEnded } = this.#resolver.accept(chunk, isSpeech);
    this.#showSilence(this.#resolver.silenceRemainingMs);
    if (audio.length > 0 && lab.turns.hasEnded(lab.turns.current))
      lab.turns.begin(this.#stream.offsetMs);
    if (hasSpeech) speaking.awaitsNewSpeech = false;
    const isAccepted = this.#stream.accept(audio);
    if (isLoud)
      this.#unwritten = { ms: this.#unwritten.ms + ms, endMs: this.#stream.offsetMs };
    if (isAccepted && hasEnded) void this.finishTurn();
  };

  #isAllWritten(): boolean {
    return this.#unwritten.ms < SHORTEST_WORD_MS;
  }

  #askAgain(hasMissedSomebody: boolean): void {
    const { isOver, lab } = this.#interaction;
    if (!isOver && lab.conversation.state.get().hasMissedSomebody !== hasMissedSomebody)
      lab.conversation.publish({ hasMissedSomebody });
  }

  #showSilence(milliseconds: number | undefined): void {
    const { conversation } = this.#interaction.lab;
    const timeoutMs = this.#interaction.settings.silenceTimeoutMs;
    const remainingMs =
      milliseconds === undefined
        ? undefined
        : Math.min(Math.ceil(milliseconds / STEP_MS) * STEP_MS, timeoutMs);
    if (conversation.state.get().turnSilence?.remainingMs === remainingMs) return;
    const turnSilence = remainingMs === undefined ? undefined : { remainingMs, timeoutMs };
    conversation.publish({ turnSilence });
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
    if (!isManual) this.#cut = { fromMs: this.#stream.offsetMs - TEXT_END_MS, toMs: Infinity };
    turns.end(turns.current);
    await speaking.suppress();
    this.isQuieting = false;
    void speaking.speak();

    await this.#connected.promise;
    await this.#stream.flush();
    if (interaction.isOver || !interaction.session) return;
    this.#isPaused = true;
    await this.#awaitLastTexts(lab.executor.completeTranscriptionInput(interaction.session));
    if (interaction.isOver) return;
    conversation.closeBubbles();
    turns.settle();
    const drafts = this.#drafts();
    translating.retire(drafts.map(({ segmentId }) => segmentId));
    conversation.change((segment) => drafts.includes(segment) && leaveUnfinished(segment));
  }

  #drafts(): ConversationSegment[] {
    const { conversation, turns } = this.#interaction.lab;
    return conversation.segments.filter(
      ({ sourceFinal, lacks, turnId }) => !sourceFinal && !lacks && turns.isCurrent(turnId),
    );
  }

  /** The recogniser may still be writing down what it has heard. */
  async #awaitLastTexts(arriving: Promise<boolean>): Promise<void> {
    const { isManual, lab } = this.#interaction;
    const { conversation, turns } = lab;
    this.#closedAt = Date.now();
    const end = this.#closedAt + LAST_TEXT_LIMIT_MS;
    const until = (holds: () => boolean) =>
      conversation.until(holds, Math.max(0, end - Date.now()));
    const isFinished = () =>
      this.#interaction.isOver || turns.isCutOff(turns.current) || this.#drafts().length === 0;
    // Later texts of this turn are taken during the next one.
    if (!isManual) return until(isFinished);
    // Without this wait, one in five dictated sentences in the ward bench has to be said again.
    const isLate = () =>
      Date.now() >= Math.min(end, this.#closedAt + this.#lateMs + FURTHER_TEXT_MS);
    while (!isLate()) {
      await wait(STEP_MS);
      await until(isFinished);
    }
    const hasText = () => conversation.segments.some(({ turnId }) => turns.isCurrent(turnId));
    // Sound after the last text is mostly noise, unless the line is stuck.
    if ((await arriving) && hasText()) return;
    await until(() => isFinished() && this.#isAllWritten());
    if (!this.#isAllWritten()) this.#askAgain(true);
  }
}
