import { Deafness } from "#/platform/conversationAudio/Deafness";
import { BYTES_PER_MS, pcmLevel, SHORTEST_WORD_MS } from "#/platform/pcm/samples";
import { Deferred } from "#/platform/scheduling/Deferred";
import { clock } from "#/platform/scheduling/clock";
import type { Interaction } from "./Interaction";
import { leaveUnfinished } from "./segments/breakOff";
import type { ConversationSegment } from "./segments/ConversationSegment";
import { AudioInputStream } from "./turns/AudioInputStream";
import { createTurnResolver, type TurnResolver } from "./turns/turnResolver";
import type { TranscriptionResult } from "#/offline/contract/pipelineExecutor";

const SILENCE_STEP_MS = 100;
/** A recogniser may need so long for the last text of a turn. */
const LAST_TEXT_LIMIT_MS = 5000;
/** What followed the last text may have been a word, but mostly was none. */
const FURTHER_TEXT_LIMIT_MS = 1500;
/** After so much silence the next word begins another sentence. */
const PAUSE_MS = 300;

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
  /** The phone says that it listens, and hears itself. What people say into the first cue counts. */
  #isFirstCue = true;
  readonly #deafness: Deafness;
  /** What was said since the last text, and where in the audio it ended. */
  #unwritten = { ms: 0, endMs: 0 };

  constructor(interaction: Interaction) {
    const { pipeline, settings, lab } = interaction;
    this.#interaction = interaction;
    this.#resolver = createTurnResolver(pipeline, settings.silenceTimeoutMs);
    this.#stream = new AudioInputStream((failure) => lab.fail(interaction, failure));
    this.#deafness = new Deafness({
      clock,
      getPauseMs: () => Math.min(PAUSE_MS, settings.silenceTimeoutMs),
      onChange: () => {
        const hasMissedSomebody = this.#deafness.isMissed;
        if (
          !interaction.isOver &&
          lab.conversation.state.get().hasMissedSomebody !== hasMissedSomebody
        )
          lab.conversation.publish({ hasMissedSomebody });
      },
    });
  }

  get isSpeaking(): boolean {
    return this.#resolver.isSpeaking;
  }

  /** Whoever speaks is heard to the end of the sentence first, unless it takes too long. */
  async whenPause(): Promise<void> {
    // The phone answers a turn ended by hand when its microphone is closed.
    if (!this.#interaction.isManual) await this.#deafness.whenPause();
  }

  /** The phone is about to speak. The turn has ended, so what was said until now counts. */
  goDeaf(): void {
    this.#deafness.endSentence();
    this.#deafness.begin();
  }

  /** The phone is to speak in the middle of a turn. Half a sentence doesn't count, and whoever said it is told. */
  cutOff(): void {
    const { turns } = this.#interaction.lab;
    if (this.#stream.offsetMs > 0 && this.#deafness.begin()) turns.cutOff(turns.current);
  }

  observeText({ text, offsetMs, durationMs }: TranscriptionResult, turnId: string): void {
    if (offsetMs + durationMs + PAUSE_MS >= this.#unwritten.endMs) this.#unwritten.ms = 0;
    const { lab, speaking } = this.#interaction;
    const isOpen = turnId === lab.turns.current && !lab.turns.hasEnded(turnId);
    if (!text.trim() || !isOpen || speaking.isSuppressing) return;
    this.#deafness.settle();
    // Some speak too softly for the microphone alone to notice, and want an answer too.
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
      onOverheard: (...sound) => this.#deafness.overhear(...sound),
      detectSpeech: settings.excludeNoiseFromTurnSilence && !isManual,
      onFailure: (error) => lab.fail(this.#interaction, error),
    });
    this.#isFirstCue = false;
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
    await this.whenPause();
    // A turn that was ended by hand meanwhile is settled first.
    if (!isWanted() || this.closing) return;
    if (this.#isPaused && session) await lab.executor.resumeTranscription(session);
    this.#isPaused = false;
    if (!isWanted()) return;
    this.#stream.resetCaptureClock();
    speaking.isSuppressing = false;
    // Somebody may have begun to speak while the cue was heard.
    await lab.audio.listenAgain(() => this.whenPause());
    // The turn can have been ended by hand during the cue.
    if (!isWanted() || speaking.isSuppressing) return;
    this.#deafness.end();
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
    const ms = chunk.length / BYTES_PER_MS;
    const level = speech === false ? 0 : pcmLevel(chunk);
    const isFirstCue = this.#isFirstCue;
    if (isFirstCue) this.#deafness.overhear(ms, level, true);
    const heard = isFirstCue ? { isSpeech: false } : this.#deafness.hear(ms, level);
    if (!heard) return this.#stream.resetCaptureClock();
    const { audio, hasSpeech, hasEnded } = this.#resolver.accept(
      chunk,
      isFirstCue ? false : speech,
    );
    this.#showSilence(this.#resolver.silenceRemainingMs);
    if (audio.length > 0 && lab.turns.hasEnded(lab.turns.current))
      lab.turns.begin(this.#stream.offsetMs);
    if (hasSpeech) speaking.awaitsNewSpeech = false;
    const isAccepted = this.#stream.accept(audio);
    if (heard.isSpeech)
      this.#unwritten = { ms: this.#unwritten.ms + ms, endMs: this.#stream.offsetMs };
    if (isAccepted && hasEnded) void this.finishTurn();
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
    await this.#awaitLastTexts();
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

  /** The recogniser has heard all, but may still be writing it down. */
  async #awaitLastTexts(): Promise<void> {
    const { isManual, lab } = this.#interaction;
    const { conversation, turns } = lab;
    const end = Date.now() + LAST_TEXT_LIMIT_MS;
    const until = (holds: () => boolean, limitMs = Infinity) =>
      conversation.until(holds, Math.max(0, Math.min(limitMs, end - Date.now())));
    const isWritten = () =>
      this.#interaction.isOver || turns.isCutOff(turns.current) || this.#drafts().length === 0;
    await until(isWritten);
    // A word that nobody has begun to write down may come while the next one is listened to. Here nobody will be.
    if (!isManual) return;
    const hasText = conversation.segments.some(({ turnId }) => turns.isCurrent(turnId));
    await until(
      () => !isWritten() || this.#unwritten.ms < SHORTEST_WORD_MS,
      hasText ? FURTHER_TEXT_LIMIT_MS : undefined,
    );
    await until(isWritten);
    if (!hasText && this.#unwritten.ms >= SHORTEST_WORD_MS) this.#deafness.miss();
  }
}
