import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { joinBytes } from "#/platform/pcm/frames";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { UploadStream } from "#/services/hubs/UploadStream";
import type { Culture, Id } from "#/services/records";
import { createLatestOnly } from "#/state/latestOnly";
import type { LiveTranscriptionHubConnectionController } from "./liveTranscriptionHub";
import { UnwrittenAudio, WRITING_MS } from "./UnwrittenAudio";
import { wait } from "#/platform/scheduling/wait";

const FLUSH_MS = 250;
const RETRY_DELAYS_MS = [300, 1000, 2000, 4000];

export interface LiveTranscriptionOptions {
  culture: Culture;
  organizationId?: Id;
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
  readonly #audio = new UnwrittenAudio();
  #line?: { session: HubSessionHandle; stream: UploadStream<string> };
  #isEnding = false;
  #isOver = false;
  #onText = () => {};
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

  /** Without `isLoud` nobody can tell whether it is speech. */
  push(pcm: Uint8Array, isLoud?: boolean): void {
    this.#audio.add(pcm, isLoud);
  }

  /**
   * Sends what still waits, ends the stream, and tells whether the texts surely hold everything that was said,
   * as soon as that is known. Further texts may come until it is cancelled.
   */
  async finish(): Promise<boolean> {
    this.#isEnding = true;
    this.#flush();
    const end = Date.now() + WRITING_MS;
    while (!this.#isOver && !this.#audio.isWritten()) {
      const rest = end - Date.now();
      if (rest <= 0 || !this.#audio.canBeWritten()) return false;
      await new Promise<void>((resolve) => {
        const timer = setTimeout(resolve, rest);
        this.#onText = () => {
          clearTimeout(timer);
          resolve();
        };
      });
    }
    return !this.#isOver;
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
    this.#onText();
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
        this.#audio.sendAgain();
        this.#flush();
        return;
      }
      this.#options.onFailedTry?.();
      const delay = RETRY_DELAYS_MS[Math.min(tries, RETRY_DELAYS_MS.length - 1)];
      await wait(delay!);
      if (!isLatest()) return;
    }
  }

  async #openLine() {
    const { culture, organizationId } = this.#options;
    const session = await this.#hub.connectToHub(organizationId);
    const stream = new UploadStream<string>();
    const isOpen = await this.#hub.setupAudioStreamToServer(culture, stream, session);
    return isOpen ? { session, stream } : undefined;
  }

  #flush(): void {
    if (!this.#line || !this.#isOnLine()) return;
    const unsent = this.#audio.takeUnsent();
    if (unsent.length > 0) this.#line.stream.next(uint8ArrayToBase64(joinBytes(unsent)));
    if (this.#isEnding) this.#line.stream.complete();
  }

  #take(text: unknown, isFinal: boolean): void {
    // Without a line of our own it belongs to somebody else's recording.
    if (typeof text !== "string" || !this.#line) return;
    this.#audio.noteText(text, isFinal);
    if (text) this.#options.onText(text, isFinal);
    this.#onText();
  }
}
