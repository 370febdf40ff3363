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
/** After this time a turn ends without its missing texts. */
const LAST_TEXT_LIMIT_MS = 5000;
/** The last text may come this much later than those before it. */
const FURTHER_TEXT_MS = 250;
/** Recognisers give a text's place in the audio about this exactly. */
const TEXT_END_MS = 300;
/** Longer than a pause within a sentence, as in "No, it hurts." */
const JUST_BEFORE_MS = 400;

/** Sends the microphone's sound to the executor, turn by turn, and notices when a sentence has to be repeated. */
export class Hearing {
  /** Pending from the end of a turn until its texts are complete. */
  closing?: Promise<void>;
  /** The microphone is still being muted, so the phone mustn't speak yet. */
  isMuting = false;
  readonly #interaction: InteractionContext;
  readonly #resolver: TurnResolver;
  readonly #stream: AudioInputStream;
  readonly #connected = new Deferred();
  readonly #meter = new SpeechMeter();
  /** The executor takes no sound until `resumeTranscription`. */
  #isPaused = false;
  /** The cue is playing. Sound is sent all the same, but its loudness doesn't count as speech. */
  #isCueing = true;
  /** When the microphone was closed. */
  #closedAt = Infinity;
  /** The longest time so far from a sound to its text. */
  #lateMs = 750;
  /** The length of the speech that has no text yet, and its end in the audio. */
  #unwritten = { ms: 0, endMs: 0 };
  /**
   * The end of a turn and the start of the next one in the audio. The microphone was muted in between, so a text that begins
   * here is half a sentence. Without this check, 85 of 600 sentences in the ward bench are translated by half.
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

  /** Opens the microphone. Its sound is kept until `connect`. */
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

  /** Sends the sound to the session, which is open now. */
  connect(): void {
    const { lab, session } = this.#interaction;
    if (session) this.#stream.connect((audio) => lab.executor.appendAudio(session, audio));
    this.#connected.resolve();
  }

  readonly #hear = (chunk: Uint8Array, speech?: boolean): void => {
    const { isOver, lab, speaking } = this.#interaction;
    if (isOver || speaking.isSuppressing) return;
    const ms = chunk.length / BYTES_PER_MS;
    const isCueing = this.#isCueing;
    const isLoud = !isCueing && this.#meter.hear(ms, loudnessOf(chunk));
    // Without this, a neighbour keeps a turn open for minutes if the hub sends no partial texts.
    const isSpeech = isLoud ? speech : !!speech && !isCueing;
    const { audio, hasSpeech, hasEnded } = this.#resolver.accept(chunk, isSpeech);
    this.#showSilence(this.#resolver.silenceRemainingMs);
    if (audio.length > 0 && lab.turns.hasEnded(lab.turns.current))
      lab.turns.begin(this.#stream.offsetMs);
    if (hasSpeech) speaking.awaitsNewSpeech = false;
    const isAccepted = this.#stream.accept(audio);
    if (isLoud) this.#unwritten = { ms: this.#unwritten.ms + ms, endMs: this.#stream.offsetMs };
    if (isAccepted && hasEnded) void this.finishTurn();
  };

  /** Returns false if the text has to be ignored. */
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
    // This also starts the turn of a speaker who is too soft to be noticed by loudness.
    const endedAgoMs = Math.max(0, this.#stream.offsetMs - endMs);
    const isLoud = this.#meter.quietMs < endedAgoMs + TEXT_END_MS;
    this.#resolver.observeWords({ endedAgoMs, isPartial: !final, isLoud });
    speaking.awaitsNewSpeech = false;
    return true;
  }

  observeSpeaker(result: TranscriptionResult): boolean {
    return this.#resolver.observeSpeakerEvidence(result);
  }

  /** Ends the turn. Completes when it is translated and played. A manual turn ends the interaction, too. */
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

  async #closeInput(): Promise<void> {
    const interaction = this.#interaction;
    const { lab, isManual, speaking, translating } = interaction;
    const { turns, conversation } = lab;
    // Before the microphone is open there is no turn to end.
    const hasBegun = isManual || this.#stream.offsetMs > 0;
    if (this.#isPaused || !hasBegun) return;
    if (isManual) conversation.publish({ phase: "processing" });
    else this.#showSilence(0);
    this.isMuting = true;
    // The microphone may still hold the end of the last word.
    if (isManual) await lab.audio.finishListening();
    if (interaction.isOver) return;
    this.#resolver.finishTurn();
    if (!isManual) this.#cut = { fromMs: this.#stream.offsetMs - TEXT_END_MS, toMs: Infinity };
    turns.end(turns.current);
    await speaking.suppress();
    this.isMuting = false;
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

  /** Waits for texts that the recogniser hasn't sent yet. */
  async #awaitLastTexts(arriving: Promise<boolean>): Promise<void> {
    const { isManual, lab } = this.#interaction;
    const { conversation, turns } = lab;
    this.#closedAt = Date.now();
    const end = this.#closedAt + LAST_TEXT_LIMIT_MS;
    const until = (holds: () => boolean) =>
      conversation.until(holds, Math.max(0, end - Date.now()));
    const isFinished = () =>
      this.#interaction.isOver || turns.isCutOff(turns.current) || this.#drafts().length === 0;
    // Texts that come even later are still accepted during the next turn.
    if (!isManual) return until(isFinished);
    // Without this wait, one in five dictated sentences in the ward bench has to be said again.
    const isLate = () =>
      Date.now() >= Math.min(end, this.#closedAt + this.#lateMs + FURTHER_TEXT_MS);
    while (!isLate()) {
      await wait(STEP_MS);
      await until(isFinished);
    }
    const hasText = () => conversation.segments.some(({ turnId }) => turns.isCurrent(turnId));
    // Sound after the last text is mostly noise, unless the connection is stuck.
    if ((await arriving) && hasText()) return;
    await until(() => isFinished() && this.#isAllWritten());
    if (!this.#isAllWritten()) this.#askAgain(true);
  }

  /** Starts the next turn. */
  async reopen(isWanted: () => boolean): Promise<void> {
    const { lab, session, speaking } = this.#interaction;
    // The user may have ended a turn meanwhile, which has to be completed first.
    if (!isWanted() || this.closing) return;
    if (this.#isPaused && session) await lab.executor.resumeTranscription(session);
    this.#isPaused = false;
    if (!isWanted()) return;
    this.#stream.resetCaptureClock();
    speaking.isSuppressing = false;
    await lab.audio.listenAgain(() => {
      if (!isWanted() || speaking.isSuppressing) return;
      this.#isCueing = true;
      // If somebody is speaking already, the next words are the rest of their sentence.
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

  /** A replay interrupts an unfinished sentence: it is dropped, and its speaker is asked to repeat it. */
  cutOff(): void {
    const { turns } = this.#interaction.lab;
    if (this.#drafts().length === 0) return;
    turns.cutOff(turns.current);
    this.#askAgain(true);
  }

  /** The hub has been silent for a while: asks for what has no text yet. A manual turn does this at its end. */
  askForUnwritten(): void {
    if (!this.#interaction.isManual && !this.#isAllWritten()) this.#askAgain(true);
  }

  /** Unfinished segments of this interaction. */
  #drafts(): ConversationSegment[] {
    const { conversation, turns } = this.#interaction.lab;
    return conversation.segments.filter(
      ({ sourceFinal, lacks, turnId }) => !sourceFinal && !lacks && turns.isCurrent(turnId),
    );
  }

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
}
