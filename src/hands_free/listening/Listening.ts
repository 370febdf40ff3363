import { BYTES_PER_MS } from "#/platform/pcm/samples";
import { type Clock, orNothingAfter, pause } from "#/platform/scheduling/clock";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import type { Watched } from "#/platform/Watched";
import type { HandsFreeStopReason } from "../conversationState";
import type { AudioUpload } from "../hub/AudioUpload";
import type { EventPosition } from "../hub/protocol";
import type { Transcript } from "../turns/Transcript";
import type { TalkSetting } from "../turns/turns";
import { Capture } from "./Capture";
import type { HandsFreeAudioAdapter } from "../HandsFreeAudioAdapter";
import { FIRST_WORD_MS, type Sentences } from "./Sentences";

/**
 * If it was loud so shortly before the microphone is unmuted, a sentence may have begun: of "No, it hurts" the hub
 * would get "it hurts". Without this check, nearly all sentences that begin too early are taken for whole ones.
 */
const JUST_BEFORE_MS = 500;
/** Until speakers stop after the notice. Without this pause, the rest of their sentence is spoken as a whole one. */
const STOP_MS = 1000;
/** Sound that lasts so long after the notice is noise. Without this limit, soft speakers beside it are never heard. */
const NOISE_MS = 4000;
/**
 * If speech gets no text for so long, it was only noise, or the connection is stuck and the hub doesn't answer a
 * command either. Without this check, a sixth of what is said while a connection stalls for a minute is lost
 * without a notice.
 */
const LATE_TEXT_MS = 4000;
const ANSWER_MS = 6000;

interface ListeningMeans {
  clock: Clock;
  audio: HandsFreeAudioAdapter;
  amplitude: Watched<number>;
  sentences: Sentences;
  upload: Pick<AudioUpload, "open" | "add" | "forget">;
  transcript: Pick<Transcript, "breakOff">;
  describeSetting(): TalkSetting;
  /** Sends the hub a command that changes nothing. Completes with its answer. */
  pingHub(): Promise<unknown>;
  /** The conversation can't go on. */
  onEnd(reason: HandsFreeStopReason): void;
  onChange(): void;
}

/**
 * Sends the microphone's sound to the hub, and mutes it while the phone speaks. If the hub can't have heard all of a
 * sentence, its text is dropped and a notice asks the speaker to say it again.
 */
export class Listening {
  /** The notice "please say it again" is shown, until the next text. */
  isAskingToRepeat = false;
  #askedAt = 0;
  readonly #sentences: Sentences;
  readonly #capture: Capture;
  /** How many actions keep the microphone muted. */
  #muteCount = 0;
  /** Drops the sound at once. The device is muted a little later. */
  #isMuted = true;
  /** How many cues are playing. */
  #cues = 0;
  #isClosed = false;
  #isPinging = false;
  /** The hub's next text belongs to a sentence that began while the microphone was muted. */
  #isHalf = false;
  /** The user has discarded the sentence in progress, so no notice asks to repeat it. */
  #isDiscarded = false;
  readonly #switching = createPromiseQueue();

  constructor(private readonly means: ListeningMeans) {
    this.#sentences = means.sentences;
    this.#capture = new Capture({
      ...means,
      isHearing: () => !this.#isMuted,
      onChunk: (pcm, level) => this.#hear(pcm, level),
      onOverheard: (ms, level) => void this.#sentences.overhear(ms, level),
      onInterrupted: (whenBack) => this.muteUntil(whenBack),
    });
  }

  isHearing(): boolean {
    return this.#capture.isRunning() && !this.#isMuted;
  }

  /** Opens the microphone. Completes when it is unmuted, and fails if there is none. */
  start(): Promise<void> {
    return this.muteWhile(async () => {
      if (!this.#isClosed) await this.#capture.start();
      return true;
    });
  }

  /** Closes the microphone. What was said before still reaches the hub. */
  async close(): Promise<void> {
    this.#isClosed = true;
    await this.#capture.stop();
  }

  /** Mutes the microphone while the action runs. If the last action gives true, a cue follows. */
  async muteWhile(action: () => Promise<boolean>): Promise<void> {
    const { upload, onEnd } = this.means;
    this.#muteCount += 1;
    this.#mute();
    let wantsCue = false;
    try {
      if (!(await this.#switchMicrophone()))
        return onEnd("automatic_playback_listening_suppression_failed");
      wantsCue = await action();
      if (this.#muteCount === 1 && this.#sentences.needsStream() && this.#capture.isRunning()) {
        this.#sentences.beginStream();
        void upload.open();
      }
    } finally {
      this.#muteCount -= 1;
      if (!(await this.#switchMicrophone())) onEnd("automatic_playback_listening_resume_failed");
    }
    if (wantsCue) void this.#playCue();
  }

  /** For a time in which sound gets lost. Speech without a final text has to be repeated. */
  muteUntil(whenBack: Promise<unknown>): void {
    if (this.#sentences.textlessMs > 0) this.#cutOff();
    void this.muteWhile(async () => {
      await whenBack;
      return true;
    });
  }

  /** Drops the sentence in progress, to its end. */
  discardSpeech(): Promise<void> {
    this.#isDiscarded = true;
    this.#cutOff();
    return this.muteWhile(async () => true);
  }

  /** Gives false if the text is to be dropped. */
  takePartialText(heard: EventPosition): boolean {
    if (!this.#accept(heard)) return false;
    const isCutOff = this.#isMuted && !this.#isClosed;
    // The sentence began just before the microphone was muted.
    if (isCutOff) this.#cutOff();
    else {
      this.#sentences.notePartialText();
      this.#noteSpeech();
    }
    return !isCutOff;
  }

  /** Gives false if the text is to be dropped. */
  takeFinalText(heard: EventPosition): boolean {
    if (!this.#accept(heard)) return false;
    this.#sentences.noteFinalText();
    if (!this.#isMuted) this.#noteSpeech();
    return true;
  }

  /** Shows or hides the notice "please say it again". */
  askToRepeat(isAsking: boolean): void {
    if (this.isAskingToRepeat === isAsking || this.#isDiscarded) return;
    this.isAskingToRepeat = isAsking;
    this.#askedAt = this.means.clock.now();
    this.means.onChange();
  }

  /** Gives false if the hub has heard only a part of the sentence, and asks the speaker to repeat it. */
  #accept(heard: EventPosition): boolean {
    if (!this.#sentences.acceptStream(heard)) return false;
    if (this.isAskingToRepeat && this.means.clock.now() > this.#askedAt + NOISE_MS)
      this.#isHalf = false;
    if (!this.#isHalf) return true;
    this.#cutOff();
    this.muteUntil(pause(this.means.clock, STOP_MS));
    return false;
  }

  /** Speech was understood, also if it was too soft for the microphone's own check. */
  #noteSpeech(): void {
    this.#capture.noteSpeech();
    this.askToRepeat(false);
  }

  #hear(pcm: Uint8Array, level: number): void {
    if (this.#isMuted) return;
    this.#capture.showLevel(level);
    // The cue and its echo are no speech.
    if (this.#cues === 0) {
      this.#capture.noteLevel(level);
      this.#sentences.hear(pcm.length / BYTES_PER_MS, level);
    }
    if (this.#sentences.isOver()) this.#isHalf = this.#isDiscarded = false;
    // In doubt the hub is asked sooner, so that a repeated sentence counts again.
    const isSoon = this.#isHalf && !this.#sentences.isTextMissing();
    if (this.#sentences.textlessMs > (isSoon ? FIRST_WORD_MS : LATE_TEXT_MS))
      void this.#checkLine();
    this.means.upload.add(pcm);
  }

  async #checkLine(): Promise<void> {
    if (this.#isPinging) return;
    this.#isPinging = true;
    const answer = this.means.pingHub().then(() => true);
    if (!(await orNothingAfter(this.means.clock, ANSWER_MS, answer))) {
      this.#cutOff();
      this.muteUntil(answer);
    }
    await answer;
    // The texts of what was said before may come just behind the answer.
    await pause(this.means.clock, FIRST_WORD_MS);
    this.#isPinging = false;
    this.#sentences.forgetSound();
  }

  /** A sentence that is being said at this moment has to be repeated. */
  #mute(): void {
    if (this.#isMuted) return;
    this.#isMuted = true;
    this.means.amplitude.set(0);
    if (this.#sentences.isUnderWay()) this.#cutOff();
    // The hub may not have got the last sound.
    else if (this.#sentences.quietMs < JUST_BEFORE_MS) void this.#checkLine();
    this.means.onChange();
  }

  #cutOff(): void {
    this.#sentences.cutOff();
    this.means.upload.forget();
    this.means.transcript.breakOff(this.means.describeSetting());
    this.askToRepeat(true);
  }

  /** The microphone is open meanwhile, as quick answers come within a third of a second. */
  async #playCue(): Promise<void> {
    if (!this.isHearing()) return;
    this.#cues += 1;
    await this.means.audio.playResumeListeningCue().catch(() => undefined);
    this.#cues -= 1;
  }

  /** Mutes or unmutes the microphone. Gives false if the device fails. */
  #switchMicrophone(): Promise<boolean> {
    return this.#switching.add(async () => {
      // The next conversation may already use the device.
      if (this.#isClosed) return true;
      const isMuted = this.#muteCount > 0;
      try {
        await this.means.audio.setOutboundAudioSuppressed(isMuted);
      } catch {
        return false;
      }
      // Another action may have muted it again.
      if (!isMuted && this.#muteCount === 0 && this.#isMuted) {
        this.#isMuted = false;
        this.#isHalf = this.#sentences.quietMs < JUST_BEFORE_MS;
        this.means.onChange();
      }
      return true;
    });
  }
}
