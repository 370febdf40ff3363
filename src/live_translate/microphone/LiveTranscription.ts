import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { UploadStream } from "#/services/hubs/UploadStream";
import type { Culture } from "#/services/records";
import { createLatestOnly } from "#/state/latestOnly";
import type { LiveTranscriptionHubConnectionController } from "./liveTranscriptionHub";
import { millisecondsOf, toBase64 } from "./pcmChunks";

const FLUSH_MS = 250;
const RETRY_DELAYS_MS = [300, 1000, 2000, 4000];
const LAST_TEXT_LIMIT_MS = 1500;
/** What the hub hasn't written this long after the last sound, it won't write. */
const WRITING_MS = 3000;
/** A silence of this length parts two utterances. */
const PAUSE_MS = 600;
/** The hub writes while somebody speaks. After this much speech without a text, it didn't hear. */
const DEAF_MS = 1500;
/** A text that is being written is behind the speaker by less than this. */
const LAG_MS = 500;
/** What was said just before a final text came may already belong to the next utterance. */
const OVERLAP_MS = 500;

/** Chunks before the first loud one: words begin softly. */
const ONSET = 2;

interface Utterance {
  /** Where it begins in the audio that is kept. */
  place: number;
  beganAt: number;
}

const beganJustNow = ({ beganAt }: Utterance) => Date.now() - beganAt < LAST_TEXT_LIMIT_MS;

export interface LiveTranscriptionOptions {
  culture: Culture;
  organizationId?: number;
  /** A partial text replaces the one before it; after a final one the next utterance begins. */
  onText: (text: string, isFinal: boolean) => void;
  /** The hub couldn't be reached. The next try follows by itself. */
  onFailedTry?: () => void;
}

/**
 * Has one recording written down while it is made. Audio is kept until its text is final, and sent again when
 * the line was lost meanwhile: the hub then writes the unfinished utterance anew.
 */
export class LiveTranscription {
  /** Without a final text so far. The first `#sent` chunks have gone through the present line. */
  #audio: Uint8Array[] = [];
  #sent = 0;
  #line?: { session: HubSessionHandle; stream: UploadStream<string> };
  #isEnding = false;
  #isOver = false;
  /** Begun and without a final text. */
  #utterances: Utterance[] = [];
  /** Speech had to wait for the present line, so the texts come later than usual. */
  #isBehind = false;
  #lineOpenedAt = 0;
  #lastLoudAt = 0;
  #lastTextAt = 0;
  #speechSinceText = 0;
  /** A partial text came, and the final one hasn't. */
  #isTextOpen = false;
  #onAllWritten = () => {};
  #flushTimer?: ReturnType<typeof setInterval>;
  #removeListeners: (() => void)[] = [];
  readonly #openings = createLatestOnly();
  readonly #hub: LiveTranscriptionHubConnectionController;
  readonly #options: LiveTranscriptionOptions;

  constructor(hub: LiveTranscriptionHubConnectionController, options: LiveTranscriptionOptions) {
    this.#hub = hub;
    this.#options = options;
  }

  start(): void {
    this.#hub.takeOver(() => this.cancel());
    const reopen = () => {
      if (this.#line) void this.#open();
    };
    this.#removeListeners = [
      this.#hub.addHubConnectionListener("RecognizingSpeech", (text) => this.#take(text, false)),
      this.#hub.addHubConnectionListener("RecognizedSpeech", (text) => this.#take(text, true)),
      this.#hub.addConnectionLifecycleListener({ onreconnected: reopen, onclose: reopen }),
    ];
    this.#flushTimer = setInterval(() => this.#flush(), FLUSH_MS);
    void this.#open();
  }

  push(pcm: Uint8Array, isLoud: boolean): void {
    this.#audio.push(pcm);
    if (!isLoud) return;
    const now = Date.now();
    if (this.#utterances.length === 0 || now - this.#lastLoudAt > PAUSE_MS) {
      const place = Math.max(0, this.#audio.length - 1 - ONSET);
      this.#utterances.push({ place, beganAt: now });
    }
    this.#lastLoudAt = now;
    this.#speechSinceText += millisecondsOf([pcm]);
  }

  /**
   * Sends what still waits, ends the stream and gives the last final text a moment to come. Then tells
   * whether the hub has heard everything, or lost something that only the recording still holds.
   */
  async finish(): Promise<boolean> {
    this.#isEnding = true;
    this.#flush();
    const lastSign = Math.max(this.#lastLoudAt, this.#lastTextAt, this.#lineOpenedAt);
    const isWriting = Date.now() - lastSign < WRITING_MS;
    if (this.#utterances.length > 0 && isWriting)
      await new Promise<void>((resolve) => {
        const timer = setTimeout(resolve, LAST_TEXT_LIMIT_MS);
        this.#onAllWritten = () => {
          clearTimeout(timer);
          resolve();
        };
      });
    const isUpToDate = this.#isOnLine() && !(this.#isBehind && isWriting);
    // A line that died without a word, as in a lift, leaves half a sentence.
    const isCutOff = this.#isTextOpen && (!isWriting || this.#speechSinceText > LAG_MS);
    const hasHeardAll =
      this.#utterances.length === 0 || (isUpToDate && !isCutOff && this.#speechSinceText < DEAF_MS);
    this.cancel();
    return hasHeardAll;
  }

  cancel(): void {
    // The hub may serve the next recording by now.
    if (this.#isOver) return;
    this.#isOver = true;
    this.#openings.cancel();
    clearInterval(this.#flushTimer);
    for (const remove of this.#removeListeners) remove();
    if (this.#isOnLine()) this.#line?.stream.complete();
    this.#line = undefined;
    this.#audio = [];
    this.#onAllWritten();
    void this.#hub.disconnectFromHub();
  }

  #isOnLine(): boolean {
    return this.#hub.isSessionConnected(this.#line?.session);
  }

  async #open(): Promise<void> {
    const isLatest = this.#openings.begin();
    this.#line = undefined;
    for (let tries = 0; ; tries += 1) {
      const line = await this.#openLine().catch(() => undefined);
      if (!isLatest()) return;
      if (line) {
        this.#line = line;
        this.#lineOpenedAt = Date.now();
        this.#isBehind = !this.#utterances.every(beganJustNow);
        this.#sent = 0;
        this.#flush();
        return;
      }
      this.#options.onFailedTry?.();
      const delay = RETRY_DELAYS_MS[Math.min(tries, RETRY_DELAYS_MS.length - 1)];
      await new Promise((resolve) => setTimeout(resolve, delay));
      if (!isLatest()) return;
    }
  }

  async #openLine() {
    const { culture, organizationId } = this.#options;
    const session = await this.#hub.connectToHub(organizationId);
    const stream = new UploadStream<string>();
    const isOpen = await this.#hub.setupAudioStreamToServer(
      culture,
      organizationId,
      stream,
      session,
    );
    return isOpen ? { session, stream } : undefined;
  }

  #flush(): void {
    if (!this.#line || !this.#isOnLine()) return;
    if (this.#sent < this.#audio.length)
      this.#line.stream.next(toBase64(this.#audio.slice(this.#sent)));
    this.#sent = this.#audio.length;
    if (this.#isEnding) this.#line.stream.complete();
  }

  #take(text: unknown, isFinal: boolean): void {
    // Without a line of our own it belongs to somebody else's recording.
    if (typeof text !== "string" || !this.#line) return;
    if (text) {
      this.#lastTextAt = Date.now();
      this.#speechSinceText = 0;
      this.#isTextOpen = !isFinal;
      this.#options.onText(text, isFinal);
    }
    if (isFinal) this.#closeUtterance();
    else if (this.#utterances.length === 0)
      this.#utterances.push({ place: 0, beganAt: Date.now() });
  }

  #closeUtterance(): void {
    const later = this.#utterances.slice(1);
    // A pause may also lie within the utterance. Only speech that began just now isn't part of it, unless the
    // hub is catching up and writes one after the other.
    const open = this.#isBehind ? later : later.slice(-1).filter(beganJustNow);
    this.#isBehind &&= !open.every(beganJustNow);

    let written = Math.min(this.#sent, open[0]?.place ?? this.#sent);
    while (written > 0 && millisecondsOf(this.#audio.slice(written - 1, this.#sent)) <= OVERLAP_MS)
      written -= 1;
    this.#audio.splice(0, written);
    this.#sent -= written;
    this.#utterances = open.map(({ place, beganAt }) => ({ place: place - written, beganAt }));
    if (open.length === 0) this.#onAllWritten();
  }
}
