/*
 * Queues audio together with pause and resume requests and passes them to the model in the order
 * in which they came. A single loop takes items from the queue, has the language of each result
 * resolved and hands the result to `onResult`. Speech that is still waiting is merged into fewer
 * requests. `#end` is set once, by a failure or by `dispose`; after that, waiting items are
 * dropped and new audio or controls are rejected.
 */
import { base64ToUint8Array, uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { joinBytes } from "#/platform/pcm/frames";
import { BYTES_PER_MS } from "#/platform/pcm/samples";
import { Deferred } from "#/platform/scheduling/Deferred";
import { cancelledOnDevice } from "../contract/LinguisticExecutionError";
import type { BackgroundWorkScheduling } from "../scheduling/BackgroundWorkScheduling";
import type { TranscriptionResult } from "../contract/pipelineExecutor";
import type { AudioPacket } from "../inference/inferenceOperations";
import type { NativeInference } from "../inference/NativeInference";
import { runtimeStats } from "../statistics/runtimeStats";
import type { TranscriptionSession } from "./adapterContract";

/** 30 s of audio. With more waiting, the device is too slow. */
const MOST_PENDING_BYTES = 960_000;

/**
 * `packets` and `bytes` run in parallel: the decoded bytes of a packet have the same index.
 */
interface QueuedAudio {
  operation: "append";
  packets: AudioPacket[];
  bytes: Uint8Array[];
}

interface QueuedControl {
  operation: "pause" | "resume";
  handled: Deferred;
}

interface TranscriptionMeans {
  onResult(result: TranscriptionResult): void;
  onFailure(error: Error): void;
  /** Fills in the result's language. */
  resolve(result: TranscriptionResult): Promise<TranscriptionResult>;
  /** How long it took to open the model. */
  loadMs: number;
  backgroundWork?: BackgroundWorkScheduling;
}

/** Sends audio to the speech recogniser, one request at a time. The first failure ends the session. */
export class NativeTranscriptionSession implements TranscriptionSession {
  readonly #model: NativeInference;
  readonly #means: TranscriptionMeans;
  readonly #running = new AbortController();
  /**
   * The item being sent has already been taken out, so merging can't change a request under way.
   */
  #queue: (QueuedAudio | QueuedControl)[] = [];
  /** Of audio that is waiting or being recognised. */
  #pendingBytes = 0;
  #isAccepting = true;
  /** Why the session has ended; undefined while it runs. */
  #end: Error | undefined;
  #working: Promise<void> | undefined;
  #closing: Promise<void> | undefined;
  /** Processing time of this turn, without the time that audio has waited. */
  #processingMs = 0;
  #isFirstTurn = true;

  constructor(model: NativeInference, means: TranscriptionMeans) {
    this.#model = model;
    this.#means = means;
  }

  /**
   * Resolves once the audio is queued, not once it is recognised. Unusable audio is only rejected,
   * whereas too much of it ends the session.
   */
  async append(packet: AudioPacket): Promise<void> {
    if (this.#end) throw this.#end;
    const bytes = base64ToUint8Array(packet.pcm);
    // Samples take two bytes, so an odd length is refused. The stated duration must fit exactly:
    // 960,000 bytes for 30 s make 32 bytes per ms, so 3,200 bytes have to state 100 ms.
    const isUsable =
      this.#isAccepting &&
      bytes.length > 0 &&
      bytes.length % 2 === 0 &&
      packet.offsetMs >= 0 &&
      Number.isFinite(packet.offsetMs) &&
      packet.durationMs === bytes.length / BYTES_PER_MS;
    if (!isUsable) throw new Error("offline_invalidInput");
    // Exactly 30 s may be pending. After two packets of 15 s, one more millisecond fails.
    if (this.#pendingBytes + bytes.length > MOST_PENDING_BYTES) {
      const failure = new Error("offline_processingTooSlow");
      this.#fail(failure);
      throw failure;
    }
    // Only the last item can grow, so a pause or resume in between keeps audio apart. While a
    // first packet is being sent, waiting speech at 100 and 200 ms becomes one request of 200 ms.
    // A packet without a `speech` flag counts as speech.
    const last = this.#queue.at(-1);
    if (last?.operation === "append" && isOneSpeech(last.packets.at(-1)!, packet)) {
      last.packets.push(packet);
      last.bytes.push(bytes);
    } else this.#queue.push({ operation: "append", packets: [packet], bytes: [bytes] });
    this.#pendingBytes += bytes.length;
    this.#means.backgroundWork?.acceptedAudio(packet.durationMs);
    this.#work();
  }

  pause(): Promise<void> {
    return this.#control("pause");
  }

  resume(): Promise<void> {
    return this.#control("resume");
  }

  dispose(): Promise<void> {
    this.#closing ??= this.#close();
    return this.#closing;
  }

  async #close(): Promise<void> {
    // Stopping first empties the queue and aborts the running request. Waiting for the loop last
    // means that no item is still being handled when disposal completes.
    this.#stop(cancelledOnDevice());
    await this.#model.dispose();
    await this.#working;
  }

  async #control(operation: "pause" | "resume"): Promise<void> {
    if (this.#end) throw this.#end;
    // Takes effect at once, not when the queue reaches the request. After `pause`, new audio is
    // refused while earlier audio is still being recognised.
    this.#isAccepting = operation === "resume";
    const handled = new Deferred();
    this.#queue.push({ operation, handled });
    this.#work();
    return handled.promise;
  }

  #work(): void {
    this.#working ??= this.#drain().finally(() => {
      this.#working = undefined;
      // An item may be added after the loop has found the queue empty but before `#working` is
      // cleared. Its own call to `#work` then starts nothing, and without this check it would wait
      // for the next call.
      if (this.#queue.length > 0) this.#work();
    });
  }

  async #drain(): Promise<void> {
    const endTranscription = this.#means.backgroundWork?.beginTranscription();
    for (let item = this.#queue.shift(); item; item = this.#queue.shift()) {
      try {
        await this.#send(item);
        // `#send` returns quietly if the session ends meanwhile, so a pause or resume must be
        // rejected here instead of being resolved.
        if (this.#end) throw this.#end;
        if (item.operation !== "append") item.handled.resolve();
      } catch (error) {
        // A reason that is already set wins, so an aborted request reports why the session ended
        // and not the abort itself.
        const failure = this.#end ?? asError(error);
        if (item.operation !== "append") item.handled.reject(failure);
        this.#fail(failure);
      } finally {
        // `#stop` can't see this item any more, since it has left the queue. Its bytes are
        // therefore given back here, and only here.
        this.#release(item);
      }
    }
    endTranscription?.();
  }

  async #send(item: QueuedAudio | QueuedControl): Promise<void> {
    const { signal } = this.#running;
    // A turn starts when the resume reaches the front of the queue. Audio queued before it still
    // counts towards the previous turn.
    if (item.operation === "resume") {
      this.#processingMs = 0;
      this.#isFirstTurn = false;
    }
    const results = await this.#timed(
      item.operation === "append"
        ? this.#model.run("append", joined(item), signal)
        : this.#model.run(item.operation, {}, signal),
    );
    // Stays outside `#timed`, so that waiting for statistics doesn't count as processing.
    if (results.length > 0) await runtimeStats.waitForSample(runtimeStats.refresh());
    for (const result of results) {
      if (this.#end) return;
      const resolved = await this.#timed(this.#means.resolve(result));
      // The session may have ended while the language was being resolved, and no result may follow
      // its end.
      if (this.#end) return;
      // The time grows during a turn. If recognition takes 200 ms and resolving two results takes
      // 30 and 20 ms, they report 230 and 250 ms. An error thrown by `onResult` ends the session
      // like a failed request.
      this.#means.onResult({
        ...resolved,
        latencies: {
          ...result.latencies,
          transcriptionMs: this.#processingMs,
          transcriptionLoadMs: this.#isFirstTurn ? this.#means.loadMs : 0,
          transcriptionFirstUse: this.#isFirstTurn,
        },
      });
    }
  }

  /**
   * Work that fails adds no time.
   */
  async #timed<T>(work: Promise<T>): Promise<T> {
    const start = performance.now();
    const result = await work;
    this.#processingMs += performance.now() - start;
    return result;
  }

  #fail(failure: Error): void {
    if (this.#end) return;
    // The session is stopped before the failure is told, so a listener that calls back finds it
    // ended.
    this.#stop(failure);
    try {
      this.#means.onFailure(failure);
    } catch (error) {
      console.error("The failure of a transcription could not be told:", error);
    }
  }

  /**
   * Called for failures and for disposal. The first reason is kept, and whatever still waits is
   * rejected with it.
   */
  #stop(reason: Error): void {
    this.#end ??= reason;
    this.#running.abort();
    for (const item of this.#queue.splice(0)) {
      if (item.operation !== "append") item.handled.reject(this.#end);
      this.#release(item);
    }
  }

  /**
   * Undoes the accounting of `append` for audio that was sent as well as for audio that was
   * dropped. Both directions must report the same milliseconds to the background work.
   */
  #release(item: QueuedAudio | QueuedControl): void {
    if (item.operation !== "append") return;
    const bytes = lengthOf(item);
    this.#pendingBytes -= bytes;
    this.#means.backgroundWork?.completedAudio(bytes / BYTES_PER_MS);
  }
}

/** Consecutive packets of speech without a gap are sent in one request. */
const isOneSpeech = (last: AudioPacket, next: AudioPacket) =>
  last.speech !== false &&
  next.speech !== false &&
  last.offsetMs + last.durationMs === next.offsetMs;

const lengthOf = ({ bytes }: QueuedAudio) => bytes.reduce((total, { length }) => total + length, 0);

function joined(item: QueuedAudio): AudioPacket {
  const first = item.packets[0]!;
  // A single packet goes out as it came, without being encoded again.
  if (item.packets.length === 1) return first;
  return {
    ...first,
    pcm: uint8ArrayToBase64(joinBytes(item.bytes)),
    durationMs: lengthOf(item) / BYTES_PER_MS,
  };
}

const asError = (error: unknown) =>
  error instanceof Error ? error : new Error("offline_processingFailed");
