import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { unlessAborted } from "#/platform/scheduling/aborting";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { UploadStream } from "./UploadStream";
import type { HubConnection, HubEventHandler } from "./hubConnection";
import { wait } from "#/platform/scheduling/wait";
import type { Id } from "#/services/records";

/** Stands for one connection. Commands given an older one are refused instead of reaching its successor. */
export interface HubSessionHandle {
  id: number;
  organizationId?: Id;
}

interface HubConnectionLifecycleListener {
  onclose?(error?: Error): void;
  onreconnecting?(error?: Error): void;
  onreconnected?(connectionId?: string): void;
}

/** On a network that drops everything no answer comes at all, and the commands behind would wait for ever. */
const START_LIMIT_MS = 15_000;
const STOP_LIMIT_MS = 1500;
const ANSWER_LIMIT_MS = 15_000;

/** Keeps one connection to a hub at a time, and the listeners across connections. */
export class HubClient {
  #connection?: HubConnection;
  #organizationId?: Id;
  #sessionId = 0;
  /** Aborted as soon as a disconnect is asked for: what is under way by then isn't waited for any longer. */
  #wanted = new AbortController();
  /** The same for the present connection. */
  #signal = this.#wanted.signal;
  readonly #uploads = new Set<UploadStream<unknown>>();
  readonly #listeners = new Map<string, Set<HubEventHandler>>();
  readonly #lifecycleListeners = new Set<HubConnectionLifecycleListener>();
  readonly #queue = createPromiseQueue();
  readonly #build: (organizationId?: Id) => Promise<HubConnection>;

  constructor(build: (organizationId?: Id) => Promise<HubConnection>) {
    this.#build = build;
  }

  /** Fails when it can't be reached, and at once when a disconnect is asked for meanwhile. */
  connectToHub(organizationId?: Id): Promise<HubSessionHandle> {
    const { signal } = this.#wanted;
    return this.inTurn(async () => {
      if (!this.#isConnected() || this.#organizationId !== organizationId) {
        await this.#disconnect();
        await this.#connect(organizationId, signal);
      }
      return { id: this.#sessionId, organizationId };
    });
  }

  /** Doesn't wait for a start or an answer. Commands asked for before are still sent. */
  disconnectFromHub(clearListeners = false): Promise<void> {
    this.#wanted.abort();
    this.#wanted = new AbortController();
    return this.inTurn(async () => {
      await this.#disconnect();
      if (!clearListeners) return;
      this.#listeners.clear();
      this.#lifecycleListeners.clear();
    });
  }

  isSessionConnected(session: HubSessionHandle | undefined): boolean {
    return session?.id === this.#sessionId && this.#isConnected();
  }

  /** "Connected", "Reconnecting" and so on; none without a connection. */
  getHubConnectionStatus(): string | undefined {
    return this.#connection?.state;
  }

  /** Hears an event on this connection and all later ones, until the given function is called. */
  addHubConnectionListener(event: string, handler: HubEventHandler): () => void {
    const handlers = this.#listeners.get(event) ?? new Set();
    this.#listeners.set(event, handlers.add(handler));
    this.#connection?.on(event, handler);
    return () => {
      if (this.#listeners.get(event)?.delete(handler)) this.#connection?.off(event, handler);
    };
  }

  addConnectionLifecycleListener(listener: HubConnectionLifecycleListener): () => void {
    this.#lifecycleListeners.add(listener);
    return () => void this.#lifecycleListeners.delete(listener);
  }

  /** Runs a command after all earlier ones have ended, whatever came of them. */
  protected inTurn<T>(command: () => Promise<T>): Promise<T> {
    return this.#queue.add(command);
  }

  /** Sends without waiting for an answer. False when the handle or its connection is gone. */
  protected async send(
    session: HubSessionHandle,
    method: string,
    ...args: unknown[]
  ): Promise<boolean> {
    const uploads = args.filter((argument) => argument instanceof UploadStream);
    const isSent = await this.#command(session, (connection) => {
      for (const upload of uploads) this.#uploads.add(upload);
      return withinLimit(connection.send(method, ...args), ANSWER_LIMIT_MS);
    });
    if (!isSent) for (const upload of uploads) upload.cutOff();
    return !!isSent;
  }

  /** Gives the hub's answer, or nothing when the handle or its connection is gone. */
  protected invoke(
    session: HubSessionHandle,
    method: string,
    ...args: unknown[]
  ): Promise<{ answer: unknown } | undefined> {
    return this.#command(session, (connection) =>
      withinLimit(connection.invoke(method, ...args), ANSWER_LIMIT_MS),
    );
  }

  async #command<T>(
    session: HubSessionHandle,
    run: (connection: HubConnection) => Promise<T>,
  ): Promise<{ answer: T } | undefined> {
    const connection = this.#connection;
    const signal = this.#signal;
    if (!connection || !this.isSessionConnected(session)) return undefined;
    try {
      const answer = await unlessAborted(run(connection), [signal]);
      return session.id === this.#sessionId ? { answer } : undefined;
    } catch (error) {
      // Lost on the way, which the caller sees by the connection; all else is the hub's refusal.
      const isGone = connection !== this.#connection || !this.isSessionConnected(session);
      const isLost = isGone || signal.aborted;
      if (isLost || String(error).includes("Connected' State")) return undefined;
      throw error;
    }
  }

  #isConnected(): boolean {
    return this.getHubConnectionStatus() === "Connected";
  }

  async #connect(organizationId: Id | undefined, signal: AbortSignal): Promise<void> {
    const connection = await unlessAborted(this.#build(organizationId), [signal]);
    this.#signal = signal;
    this.#sessionId += 1;
    this.#connection = connection;
    this.#organizationId = organizationId;
    for (const [event, handlers] of this.#listeners)
      for (const handler of handlers) connection.on(event, handler);
    connection.onclose((error) => this.#tell(connection, "onclose", error));
    connection.onreconnecting((error) => this.#tell(connection, "onreconnecting", error));
    connection.onreconnected((id) => this.#tell(connection, "onreconnected", id));
    try {
      await withinLimit(unlessAborted(connection.start(), [signal]), START_LIMIT_MS);
    } catch (error) {
      await this.#disconnect();
      throw error;
    }
  }

  #tell<Kind extends keyof HubConnectionLifecycleListener>(
    connection: HubConnection,
    kind: Kind,
    detail: Parameters<NonNullable<HubConnectionLifecycleListener[Kind]>>[0],
  ): void {
    if (connection !== this.#connection) return;
    if (kind !== "onreconnected") this.#cutOffUploads();
    for (const listener of new Set(this.#lifecycleListeners))
      (listener[kind] as ((detail: unknown) => void) | undefined)?.(detail);
  }

  async #disconnect(): Promise<void> {
    const connection = this.#connection;
    if (!connection) return;
    for (const [event, handlers] of this.#listeners)
      for (const handler of handlers) connection.off(event, handler);
    // The package is still sending what was put into its streams a moment ago, and their ends.
    await wait(0);
    await withinLimit(connection.stop(), STOP_LIMIT_MS).catch(() => {
      // Let go of all the same; it ends by itself.
    });
    this.#cutOffUploads();
    this.#connection = undefined;
    this.#organizationId = undefined;
    this.#sessionId += 1;
  }

  #cutOffUploads(): void {
    for (const upload of this.#uploads) upload.cutOff();
    this.#uploads.clear();
  }
}
