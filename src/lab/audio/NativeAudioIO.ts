import type { AudioSession } from "#/platform/audioSession/audioSession";
import type { ConversationAudio, PcmPlayback } from "#/platform/conversationAudio/types";
import { MICROPHONE_LOST } from "../turns/AudioInputStream";
import type { LabAudio, ListeningOptions } from "./LabAudio";
import { NativePcmPlayback } from "./NativePcmPlayback";
import { SpeechActivityCapture, type SpeechDetector } from "./SpeechActivityCapture";

interface AudioMeans {
  audio: ConversationAudio;
  player: PcmPlayback;
  createSession: (cleanUp: () => Promise<void>) => AudioSession;
  requestPermission: () => Promise<boolean>;
  openSpeechDetector: () => Promise<SpeechDetector>;
}

/** From opening the microphone to closing it. */
interface Listening {
  /** The microphone was opened, so closing it may play a cue. */
  isHeard: boolean;
  onLost: () => void;
  detector?: SpeechActivityCapture;
  subscriptions: (() => void)[];
}

let count = 0;

/** The device's audio for the lab, reserved only while it listens or speaks. */
export class NativeAudioIO implements LabAudio {
  readonly #means: AudioMeans;
  readonly #session: AudioSession;
  readonly #clips: NativePcmPlayback;
  #listening?: Listening;
  /** Of the open playback stream. Keeping it open lets the next clip start at once. */
  #playbackId?: string;
  /** The latest request. `listenAgain` checks it after each step. */
  #isSuppressed = false;
  /** Grows with each start and stop, so that older asynchronous steps can see that they are outdated. */
  #run = 0;
  /** Set while the stop cue plays and nothing else was requested. */
  #farewell?: object;

  constructor(means: AudioMeans) {
    this.#means = means;
    this.#clips = new NativePcmPlayback(means.player);
    this.#session = means.createSession(() => this.#cleanUp());
  }

  async start(options: ListeningOptions): Promise<void> {
    const { audio, requestPermission } = this.#means;
    const isLatest = this.#begin();
    if (!(await requestPermission())) throw new Error("Microphone permission is required");
    if (!isLatest()) return;
    const listening = await this.#prepare(options);
    if (!isLatest()) return this.#deafen(listening);
    try {
      await this.#session.acquire(async () => {
        if (!isLatest()) return;
        this.#listening = listening;
        await audio.startCapture({ outboundAudioSuppressed: false });
        listening.isHeard = isLatest();
      });
    } finally {
      if (!listening.isHeard) await this.#deafen(listening);
    }
    if (this.#isHeard()) await audio.playResumeListeningCue({ preserveCapture: true });
  }

  async finishListening(): Promise<void> {
    if (this.#isHeard()) await this.#means.audio.stopCapture();
  }

  async stop(withCue = false): Promise<void> {
    const { audio } = this.#means;
    const isLatest = this.#begin();
    const listening = this.#listening;
    // The microphone closes first, without waiting for the rest.
    const silenced = this.#session.isCurrent() ? audio.cancelCapture() : undefined;
    await Promise.allSettled([silenced, listening && this.#deafen(listening)]);
    if (!withCue || !listening?.isHeard) return this.#session.release();
    await this.#session.run(() => this.#cleanUp());
    const farewell = {};
    this.#farewell = farewell;
    audio
      .playStopListeningCue({ situation: "stop-good" })
      .catch(() => {
        // The cue isn't essential.
      })
      .then(() => this.#session.release(() => isLatest() && this.#farewell === farewell))
      .catch(() => {
        // The next user of the audio gets this error.
      });
  }

  suppress(): Promise<void> {
    this.#isSuppressed = true;
    return this.#suppress();
  }

  async listenAgain(onListening: () => void): Promise<void> {
    const { audio } = this.#means;
    this.#isSuppressed = false;
    const run = this.#run;
    const isWanted = () => run === this.#run && !this.#isSuppressed && this.#session.isCurrent();
    if (!isWanted()) return;
    await this.#endPlayback();
    if (isWanted()) await audio.setOutboundAudioSuppressed(false);
    if (!isWanted() || !this.#isHeard()) return;
    onListening();
    await audio.playResumeListeningCue({ preserveCapture: true });
  }

  async enqueue(clip: Uint8Array): Promise<void> {
    if (!this.#session.isCurrent()) throw new Error("Audio playback was cancelled");
    await this.#clips.enqueue(clip);
  }

  finishPlayback(): Promise<void> {
    return this.#clips.finish();
  }

  async cancelPlayback(): Promise<void> {
    if (!this.#session.isCurrent()) return;
    await this.#clips.cancel();
    await this.#means.audio.cancelPlayback();
    await this.#endPlayback();
  }

  #begin(): () => boolean {
    this.#run += 1;
    const run = this.#run;
    return () => run === this.#run;
  }

  #isHeard(): boolean {
    return !!this.#listening?.isHeard && this.#session.isCurrent();
  }

  async #prepare({
    onChunk,
    onOverheard,
    detectSpeech,
    onFailure,
  }: ListeningOptions): Promise<Listening> {
    const { audio, openSpeechDetector } = this.#means;
    const detector = detectSpeech
      ? new SpeechActivityCapture(await openSpeechDetector(), { onChunk, onFailure })
      : undefined;
    const onLost = () => onFailure(MICROPHONE_LOST);
    return {
      isHeard: false,
      onLost,
      detector,
      subscriptions: [
        audio.onChunk((chunk) => (detector ? detector.accept(chunk) : onChunk(chunk))),
        audio.onOverheard(onOverheard),
        // Speech is lost until another microphone takes over, so the interaction fails.
        audio.onCaptureInterrupted(onLost),
        audio.onCaptureLost(onLost),
      ],
    };
  }

  async #deafen(listening: Listening): Promise<void> {
    if (this.#listening === listening) this.#listening = undefined;
    for (const unsubscribe of listening.subscriptions) unsubscribe();
    await listening.detector?.dispose();
  }

  async #suppress(): Promise<void> {
    const { audio } = this.#means;
    const run = this.#run;
    this.#farewell = undefined;
    this.#listening?.detector?.reset();
    await this.#session.acquire(async () => {
      if (run !== this.#run) return;
      await audio.setOutboundAudioSuppressed(true);
      if (this.#playbackId || run !== this.#run) return;
      count += 1;
      this.#playbackId = `lab-${Date.now()}-${count}`;
      await audio.beginStreamingPlayback(this.#playbackId);
    });
  }

  async #endPlayback(): Promise<void> {
    const playbackId = this.#playbackId;
    this.#playbackId = undefined;
    if (playbackId) await this.#means.audio.endStreamingPlayback(playbackId);
  }

  /** Also called when another part of the app takes the audio. */
  async #cleanUp(): Promise<void> {
    const listening = this.#listening;
    const outcomes = await Promise.allSettled([
      this.#means.audio.cleanup(),
      this.#clips.cancel(),
      this.#endPlayback(),
      listening && this.#deafen(listening),
    ]);
    if (listening?.isHeard) listening.onLost();
    for (const outcome of outcomes) if (outcome.status === "rejected") throw outcome.reason;
  }
}
