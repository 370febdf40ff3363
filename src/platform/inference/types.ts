/** Runs the offline models. Options, payloads and answers are JSON texts. */
export type Inference = {
  /** Callers work with version 1 only. */
  runtimeVersion: number;
  runtime: string;
  minimumIOSVersion?: string;
  /** Gives the handle of a loaded model. */
  open(adapterId: string, files: Record<string, string>, options: string): Promise<string>;
  run(handle: string, requestId: string, operation: string, payload: string): Promise<string>;
  /** Stops a request; with the id of an opening and an empty request id, that opening. */
  cancel(handle: string, requestId: string): void;
  close(handle: string): Promise<void>;
  /** The folder of the models that came with the app. */
  bundledModelsPath(): string | Promise<string>;
};
