import type { AudioSession } from "#/platform/audioSession/audioSession";
import { type Clock, orNothingAfter } from "#/platform/scheduling/clock";
import type { CaptureListener, ConversationAudio } from "#/platform/conversationAudio/types";
import type { StreamingTtsRequest } from "#/live_translate/speech/StreamingTtsRequest";
import type { Id } from "#/services/records";

interface SpokenText {
  playbackId: string;
  text: string;
  cultureCode: string;
  organizationId?: Id;
  clientSessionId: string;
  /** The speech can be heard. */
  onStarted: () => void;
}

/** Limit for the first sound of each of the two tries, since the microphone is muted meanwhile. */
const FIRST_SOUND_LIMIT_MS = 5000;
/** Without this limit, a cue would hang as long as a phone call holds the loudspeaker. */
const CUE_LIMIT_MS = 2000;

interface AudioMeans {
  clock: Clock;
  device: ConversationAudio;
  createSession: (cleanUp: () => Promise<unknown>) => AudioSession;
  /** Resolves at the end. Tries again by itself, and speaks one text at a time. */
  speak: (request: StreamingTtsRequest, onTryAgain: () => void) => Promise<void>;
  cancelSpeech: () => Promise<void>;
  getSpeed: () => number;
}

interface Listeners {
  onChunk: CaptureListener;
  /** Tells how loud it is while the microphone is muted. */
  onOverheard: (ms: number, amplitude: number) => void;
  /** Another microphone takes over. Sound is missing until the promise resolves. */
  onInterrupted: (whenBack: Promise<void>) => void;
  /** Another app took the microphone, or it was unplugged. */
  onLost: () => void;
}

/** The cache key: equal texts in the same voice sound the same. */
const buildHandsFreeStreamingTtsRequestKey = (
  speech: Pick<SpokenText, "text" | "cultureCode" | "organizationId">,
): string =>
  JSON.stringify(["hands-free-v1", speech.organizationId ?? null, speech.cultureCode, speech.text]);

const beside = { preserveCapture: true };

/** Shares the device's audio with the other parts of the app: only one of them uses it at a time. */
export class HandsFreeAudioAdapter {
  readonly #session: AudioSession;
  #stopHearing?: () => void;
  #onLost?: () => void;
  #streams = 0;

  constructor(private readonly means: AudioMeans) {
    this.#session = means.createSession(async () => {
      const onLost = this.#onLost;
      this.#forgetListeners();
      onLost?.();
      await means.cancelSpeech().catch(() => undefined);
      await means.device.cleanup();
    });
  }

  /** Starts muted, so that the first cue isn't taken for speech. */
  startCapture({ onChunk, onOverheard, onInterrupted, onLost }: Listeners): Promise<void> {
    const { device } = this.means;
    return this.#session.acquire(async () => {
      this.#forgetListeners();
      const removals = [
        device.onChunk((pcm, amplitude) => {
          if (this.#session.isCurrent()) onChunk(pcm, amplitude);
        }),
        device.onOverheard(onOverheard),
        device.onCaptureInterrupted(onInterrupted),
        device.onCaptureLost(onLost),
      ];
      this.#stopHearing = () => removals.forEach((remove) => remove());
      await device.startCapture({ outboundAudioSuppressed: true });
      this.#onLost = onLost;
    });
  }

  /** Hands on the last sound before it completes. */
  async stopCapture(): Promise<void> {
    this.#onLost = undefined;
    await this.#session.run(() => this.means.device.stopCapture());
    this.#forgetListeners();
  }

  setOutboundAudioSuppressed(suppressed: boolean): Promise<void> {
    return this.means.device.setOutboundAudioSuppressed(suppressed);
  }

  /** Completes at the end of the sound. */
  playSound(source: string): Promise<void> {
    const options = { ...beside, useConcurrentPlaybackAudioMode: true };
    return this.#play((device) =>
      device.playGeneratedAudio(source, { ...options, speed: this.means.getSpeed() }),
    );
  }

  playResumeListeningCue(): Promise<void> {
    return this.#playCue((device) => device.playResumeListeningCue(beside));
  }

  playStopListeningCue(situation: "stop-good" | "stop-bad"): Promise<void> {
    return this.#playCue((device) => device.playStopListeningCue({ situation }));
  }

  async speak({ onStarted, ...speech }: SpokenText): Promise<void> {
    const { clock, device, speak, cancelSpeech, getSpeed } = this.means;
    this.#streams += 1;
    const streamId = `${speech.playbackId}:${this.#streams}`;
    await this.#session.acquire(() => device.beginStreamingPlayback(streamId));
    let isLate = false;
    const startLimit = () =>
      clock.after(FIRST_SOUND_LIMIT_MS, () => {
        isLate = true;
        void cancelSpeech();
      });
    let cancelLimit = startLimit();
    let hasTriedAgain = false;
    const onTryAgain = () => {
      if (hasTriedAgain) return;
      hasTriedAgain = true;
      cancelLimit();
      cancelLimit = startLimit();
    };
    const request = {
      ...speech,
      requestKey: buildHandsFreeStreamingTtsRequestKey(speech),
      suppressTrailingSilence: true,
      speed: getSpeed(),
      onPlaybackStart: () => {
        cancelLimit();
        onStarted();
      },
    };
    try {
      await speak(request, onTryAgain);
    } catch (error) {
      throw isLate ? new Error("speech_generation_timeout") : error;
    } finally {
      cancelLimit();
      await this.#session.run(() => device.endStreamingPlayback(streamId));
    }
  }

  /** Failures don't matter, as long as the phone is silent. */
  async cancelPlayback(): Promise<void> {
    await Promise.allSettled([
      this.means.cancelSpeech(),
      this.#session.run(() => this.means.device.cancelPlayback()),
    ]);
  }

  /** Holds neither microphone nor loudspeaker any more. */
  dispose(): Promise<void> {
    this.#onLost = undefined;
    return this.#session.release();
  }

  /** Completes after 2 s even if the cue never ends. */
  async #playCue(play: (device: ConversationAudio) => Promise<void>): Promise<void> {
    const cue = this.#play(play).then(() => true);
    if (await orNothingAfter(this.means.clock, CUE_LIMIT_MS, cue)) return;
    void this.means.device.cancelPlayback().catch(() => undefined);
  }

  /** Outside the session's queue, so that other commands don't wait for the end of a sound. */
  async #play(play: (device: ConversationAudio) => Promise<void>): Promise<void> {
    await this.#session.acquire();
    if (this.#session.isCurrent()) await play(this.means.device);
  }

  #forgetListeners(): void {
    this.#stopHearing?.();
    this.#stopHearing = undefined;
    this.#onLost = undefined;
  }
}
