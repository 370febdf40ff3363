/** Runs the offline models. Options, payloads and answers are JSON texts. */
export type Inference = {
  /** Callers work with version 1 only. */
  runtimeVersion: number;
  runtime: string;
  minimumIOSVersion?: string;
  /** Loads a model and returns its handle. */
  open(adapterId: string, files: Record<string, string>, options: string): Promise<string>;
  run(handle: string, requestId: string, operation: string, payload: string): Promise<string>;
  /** Cancels a request, or, with an empty request id, the `open` call whose id is given as the handle. */
  cancel(handle: string, requestId: string): void;
  close(handle: string): Promise<void>;
  /** The folder of the models that came with the app. */
  bundledModelsPath(): string | Promise<string>;
};
