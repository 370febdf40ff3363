import {
  cancelledWork,
  LinguisticExecutionError,
} from "#/offline/contract/LinguisticExecutionError";
import {
  isSameSession,
  type InputSubmission,
  type PipelineExecutor,
  type SessionIdentity,
  type SessionOpening,
} from "#/offline/contract/pipelineExecutor";
import { PipelineOperation } from "#/offline/contract/PipelineOperation";
import type { PipelineResult, StageOutput } from "#/offline/contract/stageOutput";
import { withinDeadline } from "#/offline/contract/withinDeadline";
import { clock, orNothingAfter } from "#/platform/scheduling/clock";
import type { HubConnection } from "#/services/hubs/hubConnection";
import { projectOnlinePipeline } from "./projectOnlinePipeline";
import { readTranscription } from "./readTranscription";

const HEARTBEAT_MS = 30_000;
const CONNECTION_LIMIT_MS = 15_000;
/** A request fails only after half a minute. The screen says much sooner that the hub is slow. */
const LONGEST_SILENCE_MS = 5000;
/** Some hubs answer late though they work at once, and the next turn can't start before this wait ends. */
const PAUSE_LIMIT_MS = 3000;
/** Half a minute of speech. With a lower limit, a hub that answers late would delay the sound after it. */
const MOST_UNANSWERED = 300;
/** The next session waits for the end of this one. */
const FAREWELL_LIMIT_MS = 2000;

interface OnlineSession {
  identity: SessionIdentity;
  pipelineId: string;
  opening: SessionOpening;
  /** Undefined while the connection is being created. */
  connection?: HubConnection;
  /** How many pieces of audio were sent. */
  chunks: number;
  /** Those that the hub hasn't confirmed yet, oldest first. */
  unanswered: Set<Promise<void>>;
  operations: Map<string, PipelineOperation>;
  /** Of all operations, also finished ones. */
  operationIds: Set<string>;
  heartbeat?: ReturnType<typeof setInterval>;
  /** Runs while a message or an answer from the hub is due. */
  silence?: ReturnType<typeof setTimeout>;
}

interface LinguisticEvent extends SessionIdentity {
  type: string;
  pipelineId: string;
  /** Undefined or null if the event concerns the whole session. */
  operationId?: string | null;
  stageId?: string;
  output?: StageOutput;
  sequence?: number;
  data?: string;
  result?: PipelineResult;
  code?: string;
}

const randomDigits = () => Math.random().toString(36).slice(2);
const createId = () => [Date.now().toString(36), randomDigits(), randomDigits()].join("-");

/** Runs pipelines in the backend, each session over a connection of its own. */
export class OnlinePipelineExecutor implements PipelineExecutor {
  #session?: OnlineSession;
  readonly #createConnection: () => Promise<HubConnection>;
  readonly #whyUnreachable: () => string | undefined;

  /** `whyUnreachable` returns a text for the user if there is no network. */
  constructor(
    createConnection: () => Promise<HubConnection>,
    whyUnreachable: () => string | undefined = () => undefined,
  ) {
    this.#createConnection = createConnection;
    this.#whyUnreachable = whyUnreachable;
  }

  async initializeSession(opening: SessionOpening): Promise<SessionIdentity> {
    if (this.#session) throw new Error("An interaction is already active");
    const session: OnlineSession = {
      identity: { interactionId: createId(), attemptId: createId() },
      pipelineId: opening.pipeline.id,
      opening,
      chunks: 0,
      unanswered: new Set(),
      operations: new Map(),
      operationIds: new Set(),
    };
    this.#session = session;
    try {
      await this.#connect(session);
      const pipeline = projectOnlinePipeline(opening.pipeline);
      await withinDeadline(
        this.#send(session, { type: "initialize", protocolVersion: 1, pipeline }),
      );
      this.#assertCurrent(session);
      return session.identity;
    } catch (error) {
      this.#forget(session);
      for (const operation of session.operations.values())
        operation.fail(new Error("Initialization failed"));
      await this.#disconnect(session).catch(() => {
        // The first error is the one to report.
      });
      throw error;
    }
  }

  submitInput(identity: SessionIdentity, submission: InputSubmission): PipelineOperation {
    const session = this.#current(identity);
    const operationId = createId();
    const operation = this.#createOperation(session, operationId);
    this.#send(session, { type: "input", input: { ...submission, operationId } }).catch(
      (error: unknown) => operation.fail(error),
    );
    return operation;
  }

  /** Completes when the next piece can be sent. */
  async appendAudio(identity: SessionIdentity, data: string): Promise<void> {
    const session = this.#current(identity);
    const sequence = session.chunks;
    session.chunks += 1;
    const message = { type: "audio", inputId: "audio", sequence, data };
    const { unanswered } = session;
    const answer = this.#sendForSure(session, message).finally(() => unanswered.delete(answer));
    unanswered.add(answer);
    if (unanswered.size >= MOST_UNANSWERED) await Promise.race(unanswered);
  }

  async completeTranscriptionInput(identity: SessionIdentity): Promise<boolean> {
    const session = this.#current(identity);
    const message = { type: "inputPaused", inputId: "audio", lastSequence: session.chunks - 1 };
    const isAnswered = this.#sendForSure(session, message).then(() => true);
    return (await orNothingAfter(clock, PAUSE_LIMIT_MS, isAnswered)) ?? false;
  }

  async resumeTranscription(identity: SessionIdentity): Promise<void> {
    void this.#sendForSure(this.#current(identity), { type: "inputResumed", inputId: "audio" });
  }

  async cancelSession(identity?: SessionIdentity): Promise<void> {
    const session = this.#session;
    if (!session || (identity && !isSameSession(identity, session.identity))) return;
    this.#forget(session);
    for (const operation of session.operations.values()) operation.cancel();
    try {
      if (session.connection?.state === "Connected")
        await withinDeadline(this.#send(session, { type: "cancelSession" }), FAREWELL_LIMIT_MS);
    } finally {
      await this.#disconnect(session);
    }
  }

  async #connect(session: OnlineSession): Promise<void> {
    const connection = await this.#createConnection();
    this.#assertCurrent(session);
    session.connection = connection;
    connection.on("LinguisticEvent", (event: LinguisticEvent) => this.#receive(session, event));
    connection.onclose(() => this.#rejectLost(session));
    this.#expectSign(session);
    await withinDeadline(connection.start(), CONNECTION_LIMIT_MS).catch((error: unknown) => {
      const text = this.#whyUnreachable();
      throw text ? new LinguisticExecutionError(text) : error;
    });
    this.#assertCurrent(session);
    session.heartbeat = setInterval(() => {
      withinDeadline(this.#send(session, { type: "keepAlive" })).catch(() =>
        this.#reject(session, new Error("Interaction lease lost")),
      );
    }, HEARTBEAT_MS);
  }

  async #disconnect({ connection }: OnlineSession): Promise<void> {
    if (connection) await withinDeadline(connection.stop(), FAREWELL_LIMIT_MS);
  }

  async #send(session: OnlineSession, message: object): Promise<void> {
    const { identity, pipelineId, connection } = session;
    this.#expectSign(session);
    await connection?.invoke("Send", { ...message, ...identity, pipelineId });
    this.#noteSign(session);
  }

  /** If this fails, the session fails. */
  #sendForSure(session: OnlineSession, message: object): Promise<void> {
    return withinDeadline(this.#send(session, message)).catch(() => this.#rejectLost(session));
  }

  #expectSign(session: OnlineSession): void {
    if (session !== this.#session) return;
    session.silence ??= setTimeout(() => session.opening.onSilence?.(true), LONGEST_SILENCE_MS);
  }

  #noteSign(session: OnlineSession): void {
    clearTimeout(session.silence);
    session.silence = undefined;
    if (session !== this.#session) return;
    session.opening.onSilence?.(false);
    if (session.operations.size > 0) this.#expectSign(session);
  }

  #current(identity: SessionIdentity): OnlineSession {
    const session = this.#session;
    if (!session || !isSameSession(identity, session.identity)) throw cancelledWork();
    return session;
  }

  #assertCurrent(session: OnlineSession): void {
    if (session !== this.#session) throw cancelledWork();
  }

  #forget(session: OnlineSession): void {
    if (session === this.#session) this.#session = undefined;
    clearInterval(session.heartbeat);
    clearTimeout(session.silence);
  }

  #createOperation(session: OnlineSession, operationId: string): PipelineOperation {
    const operation = new PipelineOperation(operationId, {
      onCancel: () => {
        if (session !== this.#session) return;
        withinDeadline(this.#send(session, { type: "cancelOperation", operationId })).catch(() => {
          // The operation is cancelled here in any case.
        });
      },
      onFinished: () => session.operations.delete(operationId),
    });
    session.operations.set(operationId, operation);
    session.operationIds.add(operationId);
    return operation;
  }

  #receive(session: OnlineSession, event: LinguisticEvent): void {
    if (session !== this.#session || typeof event !== "object" || event === null) return;
    const isOurs =
      isSameSession(event, session.identity) && event.pipelineId === session.pipelineId;
    if (!isOurs) return;
    try {
      this.#apply(session, event);
      this.#noteSign(session);
    } catch {
      this.#reject(session, new Error("Invalid or incomplete online result"));
    }
  }

  #apply(session: OnlineSession, event: LinguisticEvent): void {
    const { type, operationId, stageId, output, sequence, data, result, code } = event;
    if (type === "output" && stageId === "transcriber" && operationId) {
      // The first text of an operation creates it. Later ones are repetitions.
      if (session.operationIds.has(operationId)) return;
      const transcription = readTranscription(output!);
      const operation = this.#createOperation(session, operationId);
      operation.acceptOutput(output!);
      session.opening.onTranscription(transcription, operation);
      return;
    }
    const operation = operationId ? session.operations.get(operationId) : undefined;
    if (type === "failure" || type === "cancelled") {
      const error = new Error("Cloud processing failed. Start or submit again.");
      if (!operationId) this.#reject(session, error);
      else operation?.fail(error, code === "operation_superseded");
    } else if (operation && type === "output") {
      if (output?.stageId !== stageId) throw new Error("Invalid stage output");
      operation.acceptOutput(output!);
    } else if (operation && type === "audio") {
      if (typeof stageId !== "string" || typeof data !== "string" || typeof sequence !== "number")
        throw new Error("Invalid audio event");
      operation.appendAudio(stageId, sequence, data);
    } else if (operation && type === "complete") {
      if (!result) throw new Error("Missing pipeline result");
      operation.complete(result);
    }
  }

  #rejectLost(session: OnlineSession): void {
    const text = this.#whyUnreachable() ?? "Connection lost. Start or submit again.";
    this.#reject(session, new LinguisticExecutionError(text));
  }

  /** Ends a session that has failed, and reports the error. */
  #reject(session: OnlineSession, error: Error): void {
    if (session !== this.#session) return;
    this.#forget(session);
    for (const operation of session.operations.values()) operation.fail(error);
    session.opening.onFailure(error);
    this.#disconnect(session).catch(() => {
      // The connection closes by itself.
    });
  }
}
