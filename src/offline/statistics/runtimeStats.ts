import { withinLimit } from "#/platform/scheduling/withinLimit";
import type { OfflineRuntime } from "../catalogue/adapterIds";
import type { RuntimeStatsSnapshot } from "../contract/stageOutput";

export interface RuntimeSample {
  memoryBytes: number;
  /** The parts of the loaded models, with the processors that they were planned for. */
  graphs?: { adapter: string; devices: string[]; unmapped: number }[];
}

const LONGEST_AGE_MS = 3000;
const LONGEST_WAIT_MS = 50;
const DEVICES = ["ANE", "CPU", "GPU"];

/** Keeps the latest sample of the runtime's memory and processor use, on platforms that can take one. */
export class RuntimeStatsMonitor {
  readonly #take: (() => Promise<RuntimeSample>) | undefined;
  #isEnabled = false;
  #latest: { sample: RuntimeSample; at: number } | undefined;
  #peak = 0;
  #pending: Promise<void> | undefined;

  constructor(take?: () => Promise<RuntimeSample>) {
    this.#take = take;
  }

  setEnabled(isEnabled: boolean): void {
    this.#isEnabled = isEnabled;
    if (!isEnabled) this.#forget();
  }

  /** Drops all measurements. */
  reset(): void {
    this.#forget();
    this.#peak = 0;
  }

  refresh(): Promise<void> {
    if (!this.#isEnabled || !this.#take) return Promise.resolve();
    return this.#pending ?? this.#sample(this.#take);
  }

  /** Waits for a sample, but only briefly, so that results aren't delayed. */
  async waitForSample(pending: Promise<unknown>): Promise<void> {
    await withinLimit(pending, LONGEST_WAIT_MS).catch(() => undefined);
  }

  snapshot(runtime: OfflineRuntime, adapter?: string): RuntimeStatsSnapshot | undefined {
    if (runtime !== "coreml" || !this.#isEnabled || !this.#latest) return undefined;
    const { sample, at } = this.#latest;
    if (Date.now() - at > LONGEST_AGE_MS) return undefined;
    const graphs = (sample.graphs ?? []).filter((graph) => !adapter || graph.adapter === adapter);
    const devices = graphs.flatMap((graph) => graph.devices);
    return {
      runtime,
      memoryBytes: sample.memoryBytes,
      ...(this.#peak > 0 && { sampledPeakMemoryBytes: this.#peak }),
      devices: DEVICES.filter((device) => devices.includes(device)),
      partial: graphs.length === 0 || graphs.some(({ unmapped }) => unmapped > 0),
    };
  }

  async #sample(take: () => Promise<RuntimeSample>): Promise<void> {
    const isAwaited = () => this.#pending === pending;
    const pending = take().then(
      (sample) => {
        // Turned off or reset while the sample was being taken.
        if (!isAwaited()) return;
        this.#latest = { sample, at: Date.now() };
        this.#peak = Math.max(this.#peak, sample.memoryBytes);
        this.#pending = undefined;
      },
      () => {
        if (isAwaited()) this.#pending = undefined;
      },
    );
    this.#pending = pending;
    await pending;
  }

  #forget(): void {
    this.#latest = undefined;
    this.#pending = undefined;
  }
}

/** Takes no samples yet, since the runtime of the catalogue's models doesn't report its processors. */
export const runtimeStats = new RuntimeStatsMonitor();
