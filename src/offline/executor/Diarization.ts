import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import type { BackgroundWorkScheduling } from "../scheduling/BackgroundWorkScheduling";
import type { Diarizer, SpeakerSpan } from "../adapters/adapterContract";
import type { AudioPacket } from "../inference/inferenceOperations";

const LONGEST_BACKLOG_MS = 30_000;
/** Speakers are known for as long as results can still change. */
export const REMEMBERED_MS = 30_000;

interface DiarizationMeans {
  diarizer: Diarizer;
  signal: AbortSignal;
  backgroundWork?: BackgroundWorkScheduling;
  /** Where the capture stands. */
  clockMs(): number;
  onSpeakers(): void;
  onIdle(): void;
  onFailure(error: Error): void;
}

/** Finds out who speaks, behind the recognition and without holding it up. */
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

  /** Who speaks most of that time. */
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

  /** What was found takes the place of all that was known from its beginning on. */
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
