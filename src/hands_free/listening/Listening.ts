import { BYTES_PER_MS } from "#/platform/pcm/samples";
import { type Clock, orNothingAfter } from "#/platform/scheduling/clock";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import type { Watched } from "#/platform/Watched";
import type { HandsFreeStopReason } from "../conversationState";
import type { AudioUpload } from "../hub/AudioUpload";
import type { EventPosition } from "../hub/protocol";
import type { Transcript } from "../turns/Transcript";
import type { TalkSetting } from "../turns/turns";
import { Capture } from "./Capture";
import type { HandsFreeAudioAdapter } from "./HandsFreeAudioAdapter";
import type { Sentences } from "./Sentences";

/**
 * Who is loud so shortly before people are heard may have begun, and of "No, it hurts" the hub would tell "it hurts".
 * Without this, one in eight of those who begin too early is halved.
 */
const JUST_BEFORE_MS = 500;
/** Who is asked to say it again has stopped by then. Else the rest of their sentence is spoken as a whole one. */
const STOP_MS = 1000;
/**
 * After so long without a text it was nobody, or the line is stuck. Then the hub doesn't answer a question either.
 * Without asking it, a quarter of what is said into a line that stalls for a minute is lost without a word.
 */
const LATE_TEXT_MS = 4000;
const ANSWER_MS = 6000;

interface ListeningMeans {
  clock: Clock;
  audio: HandsFreeAudioAdapter;
  amplitude: Watched<number>;
  sentences: Sentences;
  upload: Pick<AudioUpload, "add" | "forget">;
  transcript: Pick<Transcript, "keepUnfinished">;
  describeSetting(): Omit<TalkSetting, "now">;
  /** For what is said from now on. */
  openStream(): void;
  /** Completes when the hub answers a question. */
  askHub(): Promise<unknown>;
  /** It can't go on. */
  onEnd(reason: HandsFreeStopReason): void;
  onChange(): void;
}

/**
 * Brings to the hub what people say, and nothing that the phone says. Where the hub can't have heard all of a sentence,
 * none of it counts, and people are asked to say it again.
 */
export class Listening {
  /** Somebody has to say something again. Holds until the next words. */
  isMissed = false;
  readonly #sentences: Sentences;
  readonly #capture: Capture;
  /** So many want that nobody is heard. */
  #muting = 0;
  #isMuted = true;
  /** So many sound. */
  #cues = 0;
  #isClosed = false;
  #isAskingHub = false;
  /** The hub's next words belong to a sentence that began while nobody was heard. */
  #isHalf = false;
  readonly #switch = createPromiseQueue();

  constructor(private readonly means: ListeningMeans) {
    this.#sentences = means.sentences;
    this.#capture = new Capture({
      ...means,
      isHearing: () => !this.#isMuted,
      isCueing: () => this.#cues > 0,
      onChunk: (pcm, level) => this.#hear(pcm, level),
      onOverheard: (ms, level) => void this.#sentences.overhear(ms, level),
      onInterrupted: (whenBack) => this.loseSoundUntil(whenBack),
    });
  }

  isHearing(): boolean {
    return this.#capture.isRunning() && !this.#isMuted;
  }

  /** Completes when people are heard. Fails without a microphone. */
  start(): Promise<void> {
    return this.hearNobodyWhile(async () => {
      if (!this.#isClosed) await this.#capture.start();
      return true;
    });
  }

  /** Takes what was heard until now. */
  async close(): Promise<void> {
    this.#isClosed = true;
    await this.#capture.stop();
  }

  /** Hears nobody while the action runs. The last one gives the cue, if it wants: everybody is heard again. */
  async hearNobodyWhile(action: () => Promise<boolean>): Promise<void> {
    const { openStream, onEnd } = this.means;
    this.#muting += 1;
    this.#stopHearing();
    let wantsCue = false;
    try {
      if (!(await this.#apply())) return onEnd("automatic_playback_listening_suppression_failed");
      wantsCue = await action();
      if (this.#muting === 1 && this.#sentences.needsStream() && this.#capture.isRunning()) {
        this.#sentences.beginStream();
        openStream();
      }
    } finally {
      this.#muting -= 1;
      if (!(await this.#apply())) onEnd("automatic_playback_listening_resume_failed");
    }
    if (wantsCue) void this.#playCue();
  }

  /** What is said until then gets lost, and what the hub hasn't written down may be. */
  loseSoundUntil(whenBack: Promise<unknown>): void {
    if (this.#sentences.owedMs > 0) this.#cutOff();
    void this.hearNobodyWhile(async () => {
      await whenBack;
      return true;
    });
  }

  /** Throws away what somebody is saying. */
  discardSpeech(): Promise<void> {
    this.#cutOff();
    this.tellMissed(false);
    return this.hearNobodyWhile(async () => true);
  }

  /** The hub tells what somebody is saying. Gives whether it counts. */
  takeWords(heard: EventPosition): boolean {
    if (!this.#isWhole(heard)) return false;
    const isCutOff = this.#isMuted && !this.#isClosed;
    // They began just before nobody was heard any more.
    if (isCutOff) this.#cutOff();
    else {
      this.#sentences.noteWords();
      this.#understand();
    }
    return !isCutOff;
  }

  /** The hub has finished a text. Gives whether it counts. */
  takeTurn(heard: EventPosition): boolean {
    if (!this.#isWhole(heard)) return false;
    this.#sentences.noteFinished();
    if (!this.#isMuted) this.#understand();
    return true;
  }

  tellMissed(isMissed: boolean): void {
    if (this.isMissed === isMissed) return;
    this.isMissed = isMissed;
    this.means.onChange();
  }

  /** If it isn't, its speaker is asked to say it again. */
  #isWhole(heard: EventPosition): boolean {
    if (!this.#sentences.isWhole(heard)) return false;
    if (!this.#isHalf) return true;
    this.#cutOff();
    this.loseSoundUntil(new Promise<void>((go) => this.means.clock.after(STOP_MS, go)));
    return false;
  }

  /** However softly they speak. */
  #understand(): void {
    this.#capture.noteWords();
    this.tellMissed(false);
  }

  #hear(pcm: Uint8Array, level: number): boolean {
    if (this.#isMuted) return false;
    // The cue and its echo are nobody's words.
    if (this.#cues === 0) this.#sentences.hear(pcm.length / BYTES_PER_MS, level);
    if (this.#sentences.isOver()) this.#isHalf = false;
    if (this.#sentences.owedMs > LATE_TEXT_MS) void this.#checkLine();
    this.means.upload.add(pcm);
    return true;
  }

  async #checkLine(): Promise<void> {
    if (this.#isAskingHub) return;
    this.#isAskingHub = true;
    const answer = this.means.askHub().then(() => true);
    if (!(await orNothingAfter(this.means.clock, ANSWER_MS, answer))) {
      this.#cutOff();
      this.loseSoundUntil(answer);
    }
    await answer;
    this.#isAskingHub = false;
    this.#sentences.forgetSound();
  }

  /** Whoever is speaking in this moment has to say it again. */
  #stopHearing(): void {
    if (this.#isMuted) return;
    this.#isMuted = true;
    this.means.amplitude.set(0);
    if (this.#sentences.isUnderWay()) this.#cutOff();
    // Their words may not have reached the hub.
    else if (this.#sentences.quietMs < JUST_BEFORE_MS) void this.#checkLine();
    this.means.onChange();
  }

  #cutOff(): void {
    this.#sentences.cutOff();
    this.means.upload.forget();
    this.means.transcript.keepUnfinished(this.means.describeSetting());
    this.tellMissed(true);
  }

  /** People are heard beside it: they answer a question within a third of a second. */
  async #playCue(): Promise<void> {
    if (!this.isHearing()) return;
    this.#cues += 1;
    await this.means.audio.playResumeListeningCue().catch(() => undefined);
    this.#cues -= 1;
  }

  /** Gives false when the device refuses. */
  #apply(): Promise<boolean> {
    return this.#switch.add(async () => {
      // The device may be another conversation's by now.
      if (this.#isClosed) return true;
      const isMuted = this.#muting > 0;
      try {
        await this.means.audio.setOutboundAudioSuppressed(isMuted);
      } catch {
        return false;
      }
      // Somebody else may want it again by now.
      if (!isMuted && this.#muting === 0 && this.#isMuted) {
        this.#isMuted = false;
        this.#isHalf = this.#sentences.quietMs < JUST_BEFORE_MS;
        this.means.onChange();
      }
      return true;
    });
  }
}
