import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { joinBytes, splitPcmFrames } from "#/platform/pcm/frames";
import { BYTES_PER_MS } from "#/platform/pcm/samples";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { UploadStream } from "#/services/hubs/UploadStream";
import type { Culture, Id } from "#/services/records";
import { createLatestOnly } from "#/state/latestOnly";
import type { LiveTranscriptionHubConnectionController } from "./liveTranscriptionHub";
import { SpokenText } from "./SpokenText";
import { FINISHING_MS, UnwrittenAudio } from "./UnwrittenAudio";
import { wait } from "#/platform/scheduling/wait";

const FLUSH_MS = 250;
/** Many hubs take no message that is much longer. */
const LONGEST_ITEM_BYTES = FLUSH_MS * BYTES_PER_MS;
/** Before each try since the hub last wrote something. */
const TRY_DELAYS_MS = [0, 300, 1000, 2000, 4000];
const MOMENT_MS = 50;

export interface LiveTranscriptionOptions {
  culture: Culture;
  organizationId?: Id;
  /** All that was written down so far. */
  onText: (text: string) => void;
  /** The hub couldn't be reached. The next try follows by itself. */
  onFailedTry?: () => void;
}

/**
 * Has one recording written down while it is made. Audio is kept until its text is final, and sent again when
 * the line was lost meanwhile: the hub then writes the unfinished part anew.
 */
export class LiveTranscription {
  readonly #audio = new UnwrittenAudio();
  readonly #text = new SpokenText();
  #line?: { session: HubSessionHandle; stream: UploadStream<string> };
  #isEnding = false;
  #isOver = false;
  #tries = 0;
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

  /** `isOwn`: it may be the phone that is heard. */
  push(pcm: Uint8Array, isOwn?: boolean): void {
    this.#audio.add(pcm, isOwn);
  }

  /** Whether there is a text that surely holds all that was said, to its end. */
  get isWritten(): boolean {
    return !this.#isOver && this.#text.isFinished && this.#audio.isWritten();
  }

  /** Whether the hub has finished its text, and could hear whatever was said. */
  get isFinished(): boolean {
    return this.#isOnLine() && this.#text.isFinished;
  }

  /** Whether the hub may still tell what it has heard. */
  get isUnderWay(): boolean {
    return this.#isOnLine() && (!this.#text.isFinished || this.#audio.isAwaited());
  }

  get text(): Pick<SpokenText, "isHeldBy"> {
    return this.#text;
  }

  /**
   * Sends what still waits and ends the stream. Tells whether everything is written, as soon as that is known or
   * the hub has had its time. Further texts may come until it is cancelled.
   */
  async finish(): Promise<boolean> {
    this.#isEnding = true;
    this.#flush();
    // Each new line hears it all again, and may be cut as well.
    const end = Date.now() + FINISHING_MS;
    const isWorthIt = () =>
      Date.now() < end && this.#audio.canBeWritten(this.#text.isFinished) && !this.#isOver;
    while (!this.isWritten && isWorthIt()) await this.#nextMoment();
    return this.isWritten;
  }

  /** Ends once everything is written, and never when it is cancelled before. */
  async whenWritten(): Promise<undefined> {
    while (!this.isWritten) await this.#nextMoment();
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

  /** Whatever comes first: a text, or a little time. */
  #nextMoment(): Promise<void> {
    return new Promise((resolve) => {
      if (this.#isOver) return;
      this.#onText = resolve;
      setTimeout(resolve, MOMENT_MS);
    });
  }

  #isOnLine(): boolean {
    return this.#hub.isSessionConnected(this.#line?.session);
  }

  async #open(): Promise<void> {
    const isLatest = this.#openings.begin();
    this.#line = undefined;
    // What the lost line hasn't told of by now is as good as unheard.
    this.#audio.sendAgain();
    this.#text.hearAgain();
    for (;;) {
      // A hub may also close each new line at once.
      const delay = TRY_DELAYS_MS[Math.min(this.#tries, TRY_DELAYS_MS.length - 1)]!;
      this.#tries += 1;
      if (delay > 0) await wait(delay);
      const line = isLatest() ? await this.#openLine().catch(() => undefined) : undefined;
      if (!isLatest()) return;
      if (line) {
        this.#line = line;
        this.#flush();
        return;
      }
      this.#options.onFailedTry?.();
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
    if (this.isWritten && this.#text.settle()) this.#audio.settle();
    const { frames, remainder } = splitPcmFrames(
      joinBytes(this.#audio.takeUnsent()),
      LONGEST_ITEM_BYTES,
    );
    for (const item of [...frames, remainder])
      if (item.length > 0) this.#line.stream.next(uint8ArrayToBase64(item));
    if (this.#isEnding) this.#line.stream.complete();
  }

  #take(text: unknown, isFinal: boolean): void {
    // Without a line of our own it belongs to somebody else's recording. An empty text tells nothing.
    if (typeof text !== "string" || !text.trim() || !this.#line) return;
    this.#tries = 0;
    this.#audio.noteText(isFinal);
    this.#text.take(text, isFinal);
    this.#options.onText(String(this.#text));
    this.#onText();
  }
}
