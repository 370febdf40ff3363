import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { splitPcmFrames } from "#/platform/pcm/frames";
import { BYTES_PER_MS } from "#/platform/pcm/samples";
import { toWav } from "#/platform/pcm/wav";
import { wait } from "#/platform/scheduling/wait";
import type { Answer } from "#/services/askBackend";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { UploadStream } from "#/services/hubs/UploadStream";
import type { Culture, Id } from "#/services/records";
import { createLatestOnly } from "#/state/latestOnly";
import type { LiveTranscriptionHubConnectionController } from "./liveTranscriptionHub";
import { RecordingQuestion } from "./RecordingQuestion";
import { SpokenText } from "./SpokenText";
import { isNothingHeard } from "./transcribeRecording";
import { UnwrittenAudio } from "./UnwrittenAudio";

const FLUSH_MS = 250;
/** Many hubs refuse much longer messages. */
const LONGEST_ITEM_BYTES = FLUSH_MS * BYTES_PER_MS;
/** Delay between attempts to reach the hub. */
const RETRY_MS = 500;
const MOMENT_MS = 50;

/** Wait for a further text after a finished one. Without it, one in ten sentences is lost after a stalled connection. */
const NEXT_TEXT_MS = 300;
/** After this wait the backend transcribes the recording as well. */
const FINISHING_MS = 1500;
/** Even a slow hub sends its next text within this time. */
const LATEST_TEXT_MS = 3000;

export interface LiveTranscriptionOptions {
  culture: Culture;
  organizationId?: Id;
  /** Gets the whole text so far. */
  onText: (text: string) => void;
  /** The hub couldn't be reached. The next try follows by itself. */
  onFailedTry?: () => void;
  transcribeRecording: (
    audio: string,
    culture: Culture,
    organizationId?: Id,
  ) => Promise<Answer<string>>;
}

interface Line {
  session: HubSessionHandle;
  stream: UploadStream<string>;
}

/**
 * Transcribes one recording while it is made. Audio is kept until its text is complete: after a reconnect it is sent
 * again, and in the end the backend transcribes what the hub hasn't finished.
 */
export class LiveTranscription {
  readonly #audio = new UnwrittenAudio();
  readonly #text = new SpokenText();
  #line?: Line;
  /** When the last text came, or the stream ended. */
  #textAt = 0;
  #isEnding = false;
  #isOver = false;
  #flushTimer?: ReturnType<typeof setInterval>;
  #removeListeners: (() => void)[] = [];
  readonly #openings = createLatestOnly();
  readonly #hub: LiveTranscriptionHubConnectionController;
  readonly #options: LiveTranscriptionOptions;
  #question?: RecordingQuestion<string>;

  constructor(hub: LiveTranscriptionHubConnectionController, options: LiveTranscriptionOptions) {
    this.#hub = hub;
    this.#options = options;
  }

  start(): void {
    this.#hub.takeOver(() => this.cancel());
    const reopen = (delayMs: number) => () => {
      if (this.#line) void this.#open(delayMs);
    };
    this.#removeListeners = [
      this.#hub.addHubConnectionListener("RecognizingSpeech", (text) => this.#take(text, false)),
      this.#hub.addHubConnectionListener("RecognizedSpeech", (text) => this.#take(text, true)),
      this.#hub.addConnectionLifecycleListener({
        onreconnected: reopen(0),
        // A hub may also close each new line at once.
        onclose: reopen(RETRY_MS),
      }),
    ];
    this.#flushTimer = setInterval(() => this.#flush(), FLUSH_MS);
    void this.#open(0);
  }

  /** `isCue`: the sound may be the start cue. */
  push(pcm: Uint8Array, isCue = false): void {
    this.#audio.add(pcm, isCue);
  }

  /** Ends the stream and waits for the last text, but not for long. Returns whether the text is complete. */
  async finish(): Promise<boolean> {
    this.#isEnding = true;
    this.#textAt = Date.now();
    this.#flush();
    await this.#until(() => this.#isFinished, this.#audio.hasPartialTexts ? FINISHING_MS : 0);
    return this.#isWhole;
  }

  /**
   * Lets the backend transcribe what the hub hasn't finished, unless the hub finishes it first. Returns whether the
   * text is complete. `silentMs`: length of the silence at the end, which isn't sent.
   */
  async writeAtOnce(silentMs: number): Promise<boolean> {
    this.#question ??= this.#askAbout(this.#audio.getAll(silentMs));
    const answer = await Promise.race([
      this.#question.ask(),
      this.#until(() => this.#isWhole).then(() => undefined),
    ]);
    if (this.#isWhole) return true;
    const whole = answer?.ok ? answer.value.trim() : "";
    if (whole && this.#text.isHeldBy(whole)) {
      this.#text.settle(whole);
      this.#options.onText(String(this.#text));
      return true;
    }
    const isAnswered = !!answer && (answer.ok || isNothingHeard(answer));
    if (!String(this.#text)) return isAnswered;
    // The hub has recognized more than the backend, and may be about to finish it.
    if (answer) await this.#until(() => this.#isWhole, LATEST_TEXT_MS);
    return this.#isWhole || (isAnswered && this.#text.isFinished);
  }

  cancel(): void {
    // Only once: the hub may serve the next recording by now.
    if (this.#isOver) return;
    this.#isOver = true;
    this.#openings.cancel();
    clearInterval(this.#flushTimer);
    for (const remove of this.#removeListeners) remove();
    if (this.#isOnLine()) this.#line?.stream.complete();
    this.#line = undefined;
    void this.#hub.disconnectFromHub();
  }

  #askAbout(audio: Uint8Array): RecordingQuestion<string> {
    const { culture, organizationId, transcribeRecording } = this.#options;
    const wav = uint8ArrayToBase64(toWav([audio]));
    return new RecordingQuestion(() => transcribeRecording(wav, culture, organizationId));
  }

  /** The hub's last text is final. Later speech may still lack its text. */
  get #isFinished(): boolean {
    return this.#text.isFinished && Date.now() - this.#textAt >= NEXT_TEXT_MS;
  }

  get #isWhole(): boolean {
    return !this.#isOver && this.#isFinished && this.#audio.isWritten;
  }

  async #until(isSo: () => boolean, limitMs = Infinity): Promise<void> {
    const end = Date.now() + limitMs;
    while (!isSo() && !this.#isOver && Date.now() < end) await wait(MOMENT_MS);
  }

  #isOnLine(): boolean {
    return this.#hub.isSessionConnected(this.#line?.session);
  }

  async #open(delayMs: number): Promise<void> {
    const isLatest = this.#openings.begin();
    this.#line = undefined;
    // The new connection gets all audio after the last settled text.
    this.#audio.sendAgain();
    this.#text.hearAgain();
    await wait(delayMs);
    while (isLatest()) {
      const line = await this.#openLine().catch(() => undefined);
      if (!isLatest()) return;
      if (line) {
        this.#line = line;
        return this.#flush();
      }
      this.#options.onFailedTry?.();
      await wait(RETRY_MS);
    }
  }

  async #openLine(): Promise<Line | undefined> {
    const { culture, organizationId } = this.#options;
    const session = await this.#hub.connectToHub(organizationId);
    const stream = new UploadStream<string>();
    const isOpen = await this.#hub.setupAudioStreamToServer(culture, stream, session);
    return isOpen ? { session, stream } : undefined;
  }

  #flush(): void {
    const line = this.#line;
    if (!line || !this.#isOnLine()) return;
    const { frames, remainder } = splitPcmFrames(this.#audio.takeUnsent(), LONGEST_ITEM_BYTES);
    for (const item of [...frames, remainder])
      if (item.length > 0) line.stream.next(uint8ArrayToBase64(item));
    if (this.#isEnding) line.stream.complete();
    if (!this.#isWhole) return;
    this.#text.settle();
    this.#audio.settle();
  }

  #take(text: unknown, isFinal: boolean): void {
    // Before this recording has a connection, texts belong to an earlier one. Empty texts mean nothing.
    if (typeof text !== "string" || !text.trim() || !this.#line) return;
    this.#textAt = Date.now();
    this.#audio.noteText(isFinal, this.#text.take(text, isFinal));
    this.#options.onText(String(this.#text));
  }
}
