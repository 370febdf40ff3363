import type { Inference } from "#/platform/inference/types";

/** Replaces the native module in tests. */
export class ScriptedInference implements Inference {
  runtimeVersion = 1;
  runtime = "litert";
  /** In order: "open ear", "ear 1 append", "cancel ear 1", "close ear 1". */
  readonly calls: string[] = [];
  /** The answers, by operation. Strings are returned unchanged, all else as JSON. */
  answers: Record<string, (payload: never) => unknown> = {};
  /** Replace it to let `open` fail or wait. */
  onOpen: (options: string) => Promise<void> | void = () => {};
  #opened = 0;

  open = async (adapterId: string, _files: Record<string, string>, options: string) => {
    this.calls.push(`open ${adapterId}`);
    await this.onOpen(options);
    this.#opened += 1;
    return `${adapterId} ${this.#opened}`;
  };

  run = async (handle: string, _requestId: string, operation: string, payload: string) => {
    this.calls.push(`${handle} ${operation}`);
    const answer = await this.answers[operation]?.(JSON.parse(payload) as never);
    return typeof answer === "string" ? answer : JSON.stringify(answer ?? null);
  };

  cancel = (handle: string) => void this.calls.push(`cancel ${handle}`);
  close = async (handle: string) => void this.calls.push(`close ${handle}`);
  bundledModelsPath = () => "/shipped";
}
