import { type Clock, orNothingAfter } from "#/platform/scheduling/clock";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { createLatestOnly } from "#/state/latestOnly";
import type { Watchable } from "#/platform/Watched";
import { BYTES_PER_MS } from "#/platform/pcm/samples";
import { AudioUpload } from "../hub/AudioUpload";
import { AnswerWatch } from "./AnswerWatch";
import { Capture } from "./Capture";
import type { HandsFreeStopReason } from "../conversationState";
import type { HandsFreeAudioAdapter } from "./HandsFreeAudioAdapter";
import type { HandsFreeHubConnectionController } from "../hub/HandsFreeHub";
import { HubLine } from "../hub/HubLine";
import { ListeningGate } from "./ListeningGate";
import type { HandsFreeStartSessionRequest } from "../hub/protocol";
import type { Id } from "#/services/records";

interface ListeningMeans {
  clock: Clock;
  hub: HandsFreeHubConnectionController;
  audio: HandsFreeAudioAdapter;
  getEndingSilenceMs(): number;
  endsAtEachPause(): boolean;
  isHubBusy(): boolean;
  describeSession(): HandsFreeStartSessionRequest;
  onLineUp(): void;
  onLineDown(): void;
  /** What is said until another microphone hears is missing. */
  onInterrupted(whenBack: Promise<void>): void;
  /** It can't go on. */
  onEnd(reason: HandsFreeStopReason): void;
  onChange(): void;
}

/** A step that hangs must not keep the microphone, nor people or the next conversation waiting. */
const STEP_LIMIT_MS = 3000;
/** What was said while the line was down may still get through. */
const LINE_LIMIT_MS = 5000;
const RETRY_MS = 100;
const JUST_HEARD_MS = 3000;

/** From the microphone to the hub: what people say, and nothing that the phone says. */
export class Listening {
  readonly gate: ListeningGate;
  readonly answers: AnswerWatch;
  readonly amplitude: Watchable<number>;
  readonly #capture: Capture;
  readonly #upload: AudioUpload;
  readonly #line: HubLine;
  readonly #pauses = createLatestOnly();

  constructor(private readonly means: ListeningMeans) {
    const { clock, audio, onChange, onEnd, onLineDown, onLineUp } = means;
    this.gate = new ListeningGate({
      setOutboundAudioSuppressed: (suppressed) => audio.setOutboundAudioSuppressed(suppressed),
      onChange,
    });
    this.#upload = new AudioUpload({ ...means, gate: this.gate });
    this.answers = new AnswerWatch(means);
    this.#capture = new Capture({
      clock,
      audio,
      gate: this.gate,
      upload: {
        add: (pcm, isLoud) => {
          this.#upload.add(pcm, isLoud);
          this.answers.hear(pcm.length / BYTES_PER_MS, isLoud);
        },
        flush: () => this.#upload.flush(),
      },
      onInterrupted: means.onInterrupted,
      onSilence: () => onEnd("initial_silence_timeout"),
      onLost: () => onEnd("recording_interrupted"),
    });
    this.amplitude = this.#capture.amplitude;
    this.#line = new HubLine({
      ...means,
      onDown: () => {
        this.#upload.close();
        onLineDown();
      },
      onUp: (session) => {
        onLineUp();
        void this.#openStream(session, "audio_stream_failed");
      },
      onGivenUp: onEnd,
    });
  }

  /** Every word is heard now, or at least kept for the hub. */
  isHearing(): boolean {
    return this.#capture.isRunning() && this.gate.isOpen();
  }

  getSession(): HubSessionHandle | undefined {
    return this.#line.getSession();
  }

  /** Completes when people are heard, after the cue that says so. Fails without a microphone. */
  async start(organizationId: Id | undefined): Promise<void> {
    void this.gate.close("start");
    this.answers.forget();
    // Beside the microphone: what is said before the hub is ready waits for it.
    this.#line.open(organizationId);
    await this.#capture.start();
    if (!this.#capture.isRunning()) return;
    await this.means.audio.playResumeListeningCue().catch(() => undefined);
    if (!(await this.gate.open("start"))) throw new Error("The microphone stays deaf.");
  }

  noteWords(): void {
    this.#capture.noteWords();
    this.answers.noteWords();
  }

  /** The hub has written down what it heard until now. */
  endTurn(isToBeSpoken: boolean): void {
    this.#upload.endTurn(this.answers.endTurn(isToBeSpoken));
  }

  /**
   * Hears nobody while the action runs, and throws away what is being said. Afterwards the cue says that everybody
   * is heard again, if the action wants that. Only the latest pause ends by itself.
   */
  async pause(action: () => Promise<boolean>): Promise<void> {
    const isLatest = this.#pauses.begin();
    const closing = this.gate.close("interruption");
    this.answers.breakOff(this.hasJustHeardSpeech());
    this.#upload.close();
    this.#upload.forget();
    let wantsCue = false;
    try {
      if (!(await closing)) this.means.onEnd("listening_interruption_suppression_failed");
      else if (isLatest()) wantsCue = await action();
    } finally {
      if (isLatest()) await this.#resume(isLatest, wantsCue);
    }
  }

  /** For the end of a pause: whoever is still speaking goes on with a sentence whose beginning is lost. */
  async whenQuiet(): Promise<void> {
    // What the microphone hears counts only once the pause is over.
    await this.means.audio.setOutboundAudioSuppressed(false).catch(() => undefined);
    await this.#capture.whenQuiet(this.means.getEndingSilenceMs());
  }

  async #resume(isLatest: () => boolean, wantsCue: boolean): Promise<void> {
    const session = this.getSession();
    const isRunning = this.#capture.isRunning();
    if (isRunning && session)
      await this.#step(this.#openStream(session, "listening_interruption_stream_resume_failed"));
    if (isLatest() && isRunning && wantsCue)
      await this.means.audio.playResumeListeningCue().catch(() => undefined);
    if (isLatest() && !(await this.gate.open("interruption")))
      this.means.onEnd("listening_interruption_suppression_release_failed");
  }

  closeMicrophone(): Promise<void> {
    return this.#capture.stop();
  }

  /** Sends all that was heard. Gives whether the hub still has to write down what somebody was saying. */
  async sendRest(): Promise<boolean> {
    if (!this.#upload.hasSpeech()) return false;
    if (!this.#upload.finish()) {
      const { clock } = this.means;
      const stopTrying = clock.every(RETRY_MS, () => void this.#upload.flush());
      await orNothingAfter(clock, LINE_LIMIT_MS, this.#upload.whenSent());
      stopTrying();
    }
    this.#upload.close();
    return this.#upload.hasSpeech();
  }

  /** In the last seconds before the microphone was closed, and the hub hasn't finished it yet. */
  hasJustHeardSpeech(): boolean {
    return this.#upload.hasSpeech(JUST_HEARD_MS);
  }

  /** So many the hub still has to write down. */
  countSentences(): number {
    return this.#upload.countSentences();
  }

  /** Without a line, or where the hub was busy for too long, it hasn't heard all that people said. */
  hasMissedSpeech(): boolean {
    return !this.getSession() || this.#upload.hasUnsentSpeech();
  }

  /** Every step is taken, whatever becomes of the others. The microphone comes first. */
  async end(): Promise<void> {
    this.#pauses.cancel();
    await this.#capture.stop();
    this.#upload.close();
    this.#upload.forget();
    await Promise.all([this.#step(this.#line.close()), this.#step(this.gate.openForAll())]);
    await this.#step(this.means.audio.dispose());
  }

  async #openStream(session: HubSessionHandle, onRefusal: HandsFreeStopReason): Promise<void> {
    if ((await this.#upload.open(session)) === false) this.means.onEnd(onRefusal);
  }

  #step(step: Promise<unknown>): Promise<unknown> {
    return orNothingAfter(this.means.clock, STEP_LIMIT_MS, step).catch(() => undefined);
  }
}
