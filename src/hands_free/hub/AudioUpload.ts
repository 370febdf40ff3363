import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { joinBytes, padPcmFrame, splitPcmFrames } from "#/platform/pcm/frames";
import { BYTES_PER_MS, SHORTEST_WORD_MS } from "#/platform/pcm/samples";
import type { Clock } from "#/platform/scheduling/clock";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { UploadStream } from "#/services/hubs/UploadStream";
import { createLatestOnly } from "#/state/latestOnly";
import type { HandsFreeHubConnectionController } from "./HandsFreeHub";
import type { ListeningGate } from "../listening/ListeningGate";

/** Half a minute. */
const MOST_FRAMES = 1500;
/** The first sound of a sentence may come before the hub has ended the one before it. */
const OVERLAP_FRAMES = 15;
const RETRY_DELAYS_MS = [600, 1200];
/** Half a second: as much may wait for its turn without being late. */
const LIVE_FRAMES = 25;
const FRAME_MS = 20;
/** Shorter sounds are clicks and knocks, such as the finger's on the button. */
const WORD_MS = 200;
const TURN_LIMIT_MS = 3000;
/** So much more than the least silence ends a sentence for sure. */
const PAUSE_MS = 100;

interface Frame {
  pcm: Uint8Array;
  isLoud: boolean;
}

interface UploadMeans {
  clock: Clock;
  gate: Pick<ListeningGate, "isOpen">;
  /** After so much silence the hub ends a sentence. */
  getEndingSilenceMs(): number;
  /** It hears nothing for a moment. */
  isHubBusy(): boolean;
  hub: Pick<HandsFreeHubConnectionController, "setupAudioStreamToServer">;
}

const hasWord = (frames: Frame[]) =>
  frames.filter(({ isLoud }) => isLoud).length * FRAME_MS >= WORD_MS;

/**
 * Brings what is heard to the hub. All since the last finished turn is kept: a new line knows nothing of the
 * sentence that the old one was cut in, so it hears that from its beginning. While it translates or speaks a sentence
 * it hears nothing, so of several that had to wait it gets one at a time.
 */
export class AudioUpload {
  #rest: Uint8Array = new Uint8Array();
  #frames: Frame[] = [];
  /** So many of them have gone through the present stream. */
  #sent = 0;
  #stream?: UploadStream<string>;
  #isFinishing = false;
  /** Of the sentence that is being sent. */
  #speechMs = 0;
  #silenceMs = 0;
  #isLate = false;
  #waitsUntil?: number;
  readonly #openings = createLatestOnly();
  #onSent = () => {};

  constructor(private readonly means: UploadMeans) {}

  add(pcm: Uint8Array, isLoud: boolean): void {
    const { frames, remainder } = splitPcmFrames(joinBytes([this.#rest, pcm]));
    for (const frame of frames) this.#frames.push({ pcm: frame, isLoud });
    this.#rest = remainder;
    this.#dropOldest(this.#frames.length - MOST_FRAMES);
    // A new line needs to hear no silence again.
    if (!this.#frames.some((frame) => frame.isLoud)) this.#dropOldest(this.#sent - OVERLAP_FRAMES);
  }

  /** Somebody has spoken since the last finished turn, or within the last moments of it. */
  hasSpeech(lastMs = Infinity): boolean {
    return hasWord(this.#frames.slice(-lastMs / FRAME_MS));
  }

  /** By the pauses in which the hub ends a sentence. Of several it has yet to write down each. */
  countSentences(): number {
    let [ended, speechMs, silenceMs] = [0, 0, 0];
    for (const { isLoud } of this.#frames) {
      if (isLoud && speechMs >= SHORTEST_WORD_MS && silenceMs >= this.means.getEndingSilenceMs()) {
        ended += 1;
        speechMs = 0;
      }
      speechMs += isLoud ? FRAME_MS : 0;
      silenceMs = isLoud ? 0 : silenceMs + FRAME_MS;
    }
    return ended + (speechMs >= WORD_MS ? 1 : 0);
  }

  /** The hub hasn't heard all of it. */
  hasUnsentSpeech(): boolean {
    return hasWord(this.#frames.slice(this.#sent));
  }

  /** Gives false while something has to wait. */
  flush(): boolean {
    const { gate, isHubBusy } = this.means;
    if (isHubBusy() || !(gate.isOpen() || this.#isFinishing)) return false;
    this.#isLate ||= this.#isBehind();
    for (const frame of this.#frames.slice(this.#sent)) {
      if (this.#beginsNextTurn(frame)) return false;
      if (!this.#stream?.next(uint8ArrayToBase64(frame.pcm))) return false;
      this.#sent += 1;
      this.#speechMs += frame.isLoud ? FRAME_MS : 0;
      this.#silenceMs = frame.isLoud ? 0 : this.#silenceMs + FRAME_MS;
    }
    // From here on the hub hears each pause when it is made, and knows best what it means.
    this.#isLate &&= this.#hasEnded();
    this.#onSent();
    return true;
  }

  /** All is sent, or the hub has written it down. */
  whenSent(): Promise<void> {
    return new Promise((resolve) => {
      this.#onSent = resolve;
    });
  }

  /** The hub has written down what it heard until now, except for the last moments. */
  endTurn(unwrittenMs = 0): void {
    const isBehind = this.#isBehind();
    this.#beginTurn();
    const unwritten = Math.ceil(unwrittenMs / FRAME_MS);
    const countWritten = () => Math.min(this.#sent, this.#frames.length - unwritten);
    if (this.means.gate.isOpen()) this.#dropOldest(countWritten() - OVERLAP_FRAMES);
    else if (isBehind) {
      this.#dropOldest(this.#sent);
      // Nobody is heard for a while, and what is said after that doesn't go on with what waits here.
      this.add(new Uint8Array((this.means.getEndingSilenceMs() + PAUSE_MS) * BYTES_PER_MS), false);
    } else this.forget();
    // What is left of it counts as silence.
    for (const frame of this.#frames.slice(0, Math.max(0, countWritten()))) frame.isLoud = false;
    if (!this.hasSpeech()) this.#onSent();
  }

  /** Nothing that was heard until now is wanted any more. */
  forget(): void {
    this.#rest = new Uint8Array();
    this.#frames = [];
    this.#sent = 0;
    this.#isFinishing = false;
    this.#beginTurn();
  }

  /**
   * Opens a stream in place of the present one. Gives false when the hub refuses it for good, and nothing when the
   * line is gone or another stream was wanted meanwhile.
   */
  async open(session: HubSessionHandle): Promise<boolean | undefined> {
    this.close();
    const isLatest = this.#openings.begin();
    for (const delay of [...RETRY_DELAYS_MS, undefined]) {
      const stream = new UploadStream<string>();
      const isOpen = await this.means.hub
        .setupAudioStreamToServer(stream, session.organizationId, session)
        .catch(() => undefined);
      if (!isLatest()) {
        stream.complete();
        return undefined;
      }
      if (isOpen) {
        this.#stream = stream;
        this.#sent = 0;
        this.#beginTurn();
        this.flush();
        return true;
      }
      stream.complete();
      // The line is gone: whoever keeps it asks again once it is back.
      if (isOpen === false) return undefined;
      if (delay !== undefined) await new Promise<void>((go) => this.means.clock.after(delay, go));
      if (!isLatest()) return undefined;
    }
    return false;
  }

  /** The last frame is filled up with silence. */
  finish(): boolean {
    const last = padPcmFrame(this.#rest);
    if (last) this.#frames.push({ pcm: last, isLoud: true });
    this.#rest = new Uint8Array();
    this.#isFinishing = true;
    return this.flush();
  }

  close(): void {
    this.#openings.cancel();
    this.#stream?.complete();
    this.#stream = undefined;
  }

  #isBehind(): boolean {
    return this.#waitsUntil !== undefined || this.#frames.length - this.#sent > LIVE_FRAMES;
  }

  #beginTurn(): void {
    this.#speechMs = 0;
    this.#silenceMs = 0;
    this.#isLate = false;
    this.#waitsUntil = undefined;
  }

  /** The sentence that is being sent, by the silence after it. */
  #hasEnded(): boolean {
    return this.#speechMs >= SHORTEST_WORD_MS && this.#silenceMs >= this.means.getEndingSilenceMs();
  }

  /** Whether it was said after a pause in which the hub ends a sentence, and has to wait until it has. */
  #beginsNextTurn({ isLoud }: Frame): boolean {
    const { clock } = this.means;
    if (!isLoud || !this.#isLate || !this.#hasEnded()) return false;
    this.#waitsUntil ??= clock.now() + TURN_LIMIT_MS;
    if (clock.now() < this.#waitsUntil) return true;
    this.#beginTurn();
    this.#isLate = true;
    return false;
  }

  #dropOldest(count: number): void {
    if (count <= 0) return;
    this.#frames.splice(0, count);
    this.#sent = Math.max(0, this.#sent - count);
  }
}
