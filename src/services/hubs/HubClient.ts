import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { unlessAborted } from "#/platform/scheduling/aborting";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { UploadStream } from "./UploadStream";
import type { HubConnection, HubEventHandler } from "./hubConnection";
import { wait } from "#/platform/scheduling/wait";
import type { Id } from "#/services/records";

/** Identifies a connection, so that commands for an older one aren't sent through its successor. */
export interface HubSessionHandle {
  id: number;
  organizationId?: Id;
}

interface HubConnectionLifecycleListener {
  onclose?(error?: Error): void;
  onreconnecting?(error?: Error): void;
  onreconnected?(connectionId?: string): void;
}

/** Without a limit, a network that drops all packets would block all later commands. */
const START_LIMIT_MS = 15_000;
const STOP_LIMIT_MS = 1500;
const ANSWER_LIMIT_MS = 15_000;

/** Keeps one connection to a hub at a time. Listeners stay when the connection is replaced. */
export class HubClient {
  #connection?: HubConnection;
  #organizationId?: Id;
  #sessionId = 0;
  /** Aborted by `disconnectFromHub`, so that it doesn't have to wait for running commands. */
  #wanted = new AbortController();
  /** The signal of the current connection. */
  #signal = this.#wanted.signal;
  readonly #uploads = new Set<UploadStream<unknown>>();
  readonly #listeners = new Map<string, Set<HubEventHandler>>();
  readonly #lifecycleListeners = new Set<HubConnectionLifecycleListener>();
  readonly #queue = createPromiseQueue();
  readonly #build: (organizationId?: Id) => Promise<HubConnection>;

  constructor(build: (organizationId?: Id) => Promise<HubConnection>) {
    this.#build = build;
  }

  /** Rejects if the hub can't be reached, or at once when `disconnectFromHub` is called. */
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

  /** Doesn't wait for a connection or a response. Earlier commands are still sent. */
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

  /** Such as "Connected" or "Reconnecting". Undefined without a connection. */
  getHubConnectionStatus(): string | undefined {
    return this.#connection?.state;
  }

  /** Listens on this connection and all later ones. Returns a function that removes the listener. */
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

  /** Runs a command after all earlier ones have ended. */
  protected inTurn<T>(command: () => Promise<T>): Promise<T> {
    return this.#queue.add(command);
  }

  /** Sends a message without waiting for a response. Gives false if the connection is closed. */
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

  /** Gives the hub's response. Undefined if the connection is closed. */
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
      // If the connection was lost, the caller learns it from the connection's state. All other errors are the hub's.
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
    // The hub package sends the last items of its streams asynchronously.
    await wait(0);
    await withinLimit(connection.stop(), STOP_LIMIT_MS).catch(() => {
      // Dropped all the same. It ends by itself.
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
