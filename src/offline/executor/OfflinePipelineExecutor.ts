import { base64ToUint8Array } from "#/platform/pcm/base64";
import { BYTES_PER_MS, BYTES_PER_SAMPLE } from "#/platform/pcm/samples";
import type { AdapterRegistry } from "../adapters/AdapterRegistry";
import { localExecutionError } from "../contract/LinguisticExecutionError";
import {
  type InputSubmission,
  type PipelineExecutor,
  type SessionIdentity,
  type SessionOpening,
  isSameSession,
} from "../contract/pipelineExecutor";
import type { PipelineOperation } from "../contract/PipelineOperation";
import { OfflineSession, type SessionMeans } from "./OfflineSession";

/** Shared by all executors, so that ids are unique. */
let sessionCount = 0;

/** Runs pipelines on the device, one session at a time. */
export class OfflinePipelineExecutor implements PipelineExecutor {
  readonly #registry: AdapterRegistry;
  readonly #acquire: SessionMeans["acquire"];
  #session: OfflineSession | undefined;
  #closing: Promise<void> | undefined;

  constructor(registry: AdapterRegistry, acquire: SessionMeans["acquire"]) {
    this.#registry = registry;
    this.#acquire = acquire;
  }

  async initializeSession(opening: SessionOpening): Promise<SessionIdentity> {
    if (this.#session || this.#closing) throw new Error("offline_sessionActive");
    const modelIds = this.#registry.models(opening.pipeline);
    sessionCount += 1;
    const identity = {
      interactionId: `local-${Date.now()}-${sessionCount}`,
      attemptId: String(sessionCount),
    };
    const session = new OfflineSession(identity, opening, {
      registry: this.#registry,
      acquire: this.#acquire,
      onFailure: (error) => {
        const closing = this.#close(session);
        opening.onFailure(localExecutionError(error));
        return closing;
      },
    });
    this.#session = session;
    try {
      await session.prepare(modelIds);
      return identity;
    } catch (error) {
      await this.#close(session);
      throw localExecutionError(error);
    }
  }

  submitInput(identity: SessionIdentity, submission: InputSubmission): PipelineOperation {
    return this.#current(identity).submitInput(submission);
  }

  async appendAudio(identity: SessionIdentity, pcm: string): Promise<void> {
    const session = this.#current(identity);
    const { length } = base64ToUint8Array(pcm);
    if (length === 0 || length % BYTES_PER_SAMPLE !== 0) throw new Error("offline_invalidInput");
    await session.appendAudio({ pcm, durationMs: length / BYTES_PER_MS });
  }

  async completeTranscriptionInput(identity: SessionIdentity): Promise<boolean> {
    await this.#current(identity).completeInput();
    return true;
  }

  async resumeTranscription(identity: SessionIdentity): Promise<void> {
    await this.#current(identity).resumeInput();
  }

  async cancelSession(identity?: SessionIdentity): Promise<void> {
    const session = this.#session;
    if (!session) await this.#closing;
    else if (!identity || isSameSession(identity, session.identity)) await this.#close(session);
  }

  #current(identity: SessionIdentity): OfflineSession {
    if (!this.#session || !isSameSession(identity, this.#session.identity))
      throw new Error("offline_sessionUnavailable");
    return this.#session;
  }

  #close(session: OfflineSession): Promise<void> {
    if (this.#session === session) this.#session = undefined;
    const closing = session.close().finally(() => {
      if (this.#closing === closing) this.#closing = undefined;
    });
    this.#closing = closing;
    return closing;
  }
}
