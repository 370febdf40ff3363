import type { AudioCapture, Capture } from "#/platform/audioCapture/types";
import type { Play } from "#/platform/audioPlayback/types";
import { Listeners } from "#/platform/Listeners";
import type { Loudspeaker } from "#/platform/loudspeaker/types";
import { BYTES_PER_MS, loudnessOf } from "#/platform/pcm/samples";
import { wait } from "#/platform/scheduling/wait";
import { cancellation, isStreamingTtsCancellation } from "#/platform/speechStream/cancellation";
import type { Voice, VoiceTurn } from "#/platform/voice/voice";
import { CUE_RATE, type Cue, drawCue } from "./cues";
import type {
  CaptureListener,
  ConversationAudio,
  OverhearingListener,
  PlaybackOptions,
} from "./types";

/** Two frames of the hubs: a short delay without too many calls. */
const CHUNK_MS = 40;

interface ConversationDeviceMeans {
  capture: Pick<AudioCapture, "start">;
  play: Play;
  loudspeaker: Loudspeaker;
  voice: Pick<Voice, "take" | "getEcho">;
}

interface OpenCapture {
  /** Cancels the opening of the microphone. */
  opening: AbortController;
  microphone?: Capture;
  isEnding?: boolean;
}

/** Microphone and loudspeaker of a conversation, for builds without the native module. */
export class ConversationDevice implements ConversationAudio {
  #capture?: OpenCapture;
  #isSuppressed = false;
  /** The last requested value, which applies once the phone's echo has faded. */
  #isToBeSuppressed = false;
  /** How many sounds mute the microphone until their echo has faded. */
  #mutingSounds = 0;
  #turn?: VoiceTurn;
  readonly #listeners = new Listeners<Parameters<CaptureListener>>();
  readonly #overhearingListeners = new Listeners<Parameters<OverhearingListener>>();
  readonly #interruptionListeners = new Listeners<[whenBack: Promise<void>]>();
  readonly #lossListeners = new Listeners();
  readonly #means: ConversationDeviceMeans;

  constructor(means: ConversationDeviceMeans) {
    this.#means = means;
  }

  async startCapture({ outboundAudioSuppressed }: { outboundAudioSuppressed: boolean }) {
    await this.cancelCapture();
    this.#isSuppressed = this.#isToBeSuppressed = outboundAudioSuppressed;
    await this.#openMicrophone();
  }

  async stopCapture(): Promise<void> {
    const capture = this.#capture;
    if (capture) capture.isEnding = true;
    if (capture?.microphone) await capture.microphone.stop();
    else capture?.opening.abort();
    if (this.#capture === capture) this.#capture = undefined;
  }

  async cancelCapture(): Promise<void> {
    const capture = this.#capture;
    this.#capture = undefined;
    capture?.opening.abort();
    await capture?.microphone?.cancel();
  }

  async setOutboundAudioSuppressed(suppressed: boolean): Promise<void> {
    this.#isToBeSuppressed = suppressed;
    if (!suppressed) await this.#letEchoDieAway();
    this.#isSuppressed = this.#isToBeSuppressed;
  }

  playGeneratedAudio(
    source: string,
    { speed, preserveCapture = false }: PlaybackOptions,
  ): Promise<void> {
    return this.#speak(preserveCapture, (turn) => this.#means.play(source, turn, { speed }));
  }

  async playResumeListeningCue({ preserveCapture }: { preserveCapture: boolean }): Promise<void> {
    await this.#speak(preserveCapture, (turn) => this.#playCue("resume", turn));
    await this.#letEchoDieAway();
  }

  playStopListeningCue({ situation }: { situation: "stop-good" | "stop-bad" }): Promise<void> {
    return this.#speak(false, (turn) => this.#playCue(situation, turn));
  }

  /** The speech itself is played by `speechStream`. */
  beginStreamingPlayback(): Promise<void> {
    return this.#means.loudspeaker.wake();
  }

  async endStreamingPlayback(): Promise<void> {}

  async cancelPlayback(): Promise<void> {
    this.#turn?.end();
  }

  async cleanup(): Promise<void> {
    await this.cancelPlayback();
    await this.cancelCapture();
  }

  onChunk(listener: CaptureListener): () => void {
    return this.#listeners.add(listener);
  }

  onOverheard(listener: OverhearingListener): () => void {
    return this.#overhearingListeners.add(listener);
  }

  onCaptureInterrupted(listener: (whenBack: Promise<void>) => void): () => void {
    return this.#interruptionListeners.add(listener);
  }

  onCaptureLost(listener: () => void): () => void {
    return this.#lossListeners.add(listener);
  }

  async #openMicrophone(): Promise<void> {
    const capture: OpenCapture = { opening: new AbortController() };
    this.#capture = capture;
    const isCurrent = () => this.#capture === capture;
    try {
      const microphone = await this.#means.capture.start({
        chunkMs: CHUNK_MS,
        signal: capture.opening.signal,
        onChunk: ({ pcm }) => {
          if (!isCurrent()) return;
          const level = loudnessOf(pcm);
          if (!this.#isSuppressed && this.#mutingSounds === 0) this.#listeners.tell(pcm, level);
          else this.#overhearingListeners.tell(pcm.length / BYTES_PER_MS, level);
        },
        onInterrupted: (isTaken) => {
          if (!isCurrent() || capture.isEnding) return;
          if (isTaken) void this.#loseMicrophone();
          else this.#interruptionListeners.tell(this.#takeAnotherMicrophone());
        },
      });
      if (isCurrent()) capture.microphone = microphone;
      else await microphone.cancel();
    } catch (error) {
      if (isCurrent()) {
        this.#capture = undefined;
        throw error;
      }
    }
    if (!isCurrent()) throw cancellation();
  }

  async #loseMicrophone(): Promise<void> {
    await this.cancelCapture().catch(() => undefined);
    this.#lossListeners.tell();
  }

  /** After a headset was unplugged, the device's own microphone takes over. */
  async #takeAnotherMicrophone(): Promise<void> {
    const lost = this.#capture;
    const gap = { opening: new AbortController() };
    this.#capture = gap;
    await lost?.microphone?.cancel();
    // The capture was stopped meanwhile. Without this check the new microphone would stay open.
    if (this.#capture !== gap) return;
    try {
      await this.#openMicrophone();
    } catch (error) {
      if (isStreamingTtsCancellation(error)) return;
      this.#lossListeners.tell();
    }
  }

  /** Completes also if the cue is cut short. */
  async #playCue(cue: Cue, turn: VoiceTurn): Promise<void> {
    const stream = await this.#means.loudspeaker.open(CUE_RATE, 1, turn);
    stream.write(drawCue(cue));
    await stream.finish();
  }

  async #speak(preserveCapture: boolean, play: (turn: VoiceTurn) => Promise<void>): Promise<void> {
    const turn = this.#means.voice.take();
    this.#turn = turn;
    this.#mutingSounds += preserveCapture ? 0 : 1;
    try {
      await play(turn);
    } finally {
      turn.end();
      if (!preserveCapture) void this.#letEchoDieAway().then(() => (this.#mutingSounds -= 1));
    }
  }

  /** Waits until the microphone no longer picks up the phone's last sound. Doesn't wait for one that still plays. */
  async #letEchoDieAway(): Promise<void> {
    const echo = this.#means.voice.getEcho();
    if (echo > 0 && echo < Infinity) await wait(echo);
  }
}
