import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import type { BackgroundWorkScheduling } from "../scheduling/BackgroundWorkScheduling";
import type { Diarizer, SpeakerSpan } from "../adapters/adapterContract";
import type { AudioPacket } from "../inference/inferenceOperations";

const LONGEST_BACKLOG_MS = 30_000;
/** After this time a result no longer changes. */
export const REMEMBERED_MS = 30_000;

interface DiarizationMeans {
  diarizer: Diarizer;
  signal: AbortSignal;
  backgroundWork?: BackgroundWorkScheduling;
  /** The length of the audio so far. */
  clockMs(): number;
  onSpeakers(): void;
  onIdle(): void;
  onFailure(error: Error): void;
}

/** Detects the speakers of a recording, without delaying speech recognition. */
export class Diarization {
  readonly #means: DiarizationMeans;
  readonly #queue = createPromiseQueue();
  #spans: SpeakerSpan[] = [];
  #backlogMs = 0;

  constructor(means: DiarizationMeans) {
    this.#means = means;
  }

  get isBusy(): boolean {
    return this.#backlogMs > 0;
  }

  add(packet: AudioPacket): void {
    if (this.#backlogMs + packet.durationMs > LONGEST_BACKLOG_MS)
      throw new Error("offline_processingTooSlow");
    this.#backlogMs += packet.durationMs;
    void this.#queue.add(() => this.#process(packet));
  }

  /** The id of the speaker with the largest share of the span. */
  speakerOf(part: TimeSpan): string | undefined {
    let longest = 0;
    let speaker: string | undefined;
    for (const span of this.#spans) {
      const shared = Math.min(endOf(span), endOf(part)) - Math.max(span.offsetMs, part.offsetMs);
      if (shared <= longest) continue;
      longest = shared;
      speaker = span.speakerId;
    }
    return speaker;
  }

  async #process(packet: AudioPacket): Promise<void> {
    const { diarizer, signal, backgroundWork, onSpeakers, onIdle, onFailure } = this.#means;
    try {
      const find = () => diarizer.append(packet);
      const found = await (backgroundWork?.run("diarization", find, signal) ?? find());
      if (signal.aborted) return;
      this.#merge(found);
      onSpeakers();
    } catch {
      if (!signal.aborted) onFailure(new Error("offline_processingFailed"));
    } finally {
      this.#backlogMs -= packet.durationMs;
      if (!this.isBusy) onIdle();
    }
  }

  /** Replaces all known spans from the first found one on. */
  #merge(found: SpeakerSpan[]): void {
    const clockMs = this.#means.clockMs();
    const cut = Math.min(clockMs, ...found.map(({ offsetMs }) => offsetMs));
    this.#spans = [...this.#spans.filter((span) => endOf(span) <= cut), ...found].filter(
      (span) => endOf(span) >= clockMs - REMEMBERED_MS,
    );
  }
}

export interface TimeSpan {
  offsetMs: number;
  durationMs: number;
}

export const endOf = ({ offsetMs, durationMs }: TimeSpan): number => offsetMs + durationMs;
