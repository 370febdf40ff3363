import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import type { HubConnection, HubEventHandler } from "./hubConnection";

/** Stands for one connection. Commands given an older one are refused instead of reaching its successor. */
export interface HubSessionHandle {
  id: number;
  organizationId?: number;
}

export interface HubConnectionLifecycleListener {
  onclose?(error?: Error): void;
  onreconnecting?(error?: Error): void;
  onreconnected?(connectionId?: string): void;
}

/** A network that swallows everything says neither yes nor no, and the commands behind would wait for ever. */
const START_LIMIT_MS = 15_000;
const STOP_LIMIT_MS = 1500;
const ANSWER_LIMIT_MS = 15_000;

/** Keeps one connection to a hub at a time, and the listeners across connections. */
export class HubClient {
  #connection?: HubConnection;
  #organizationId?: number;
  #sessionId = 0;
  readonly #listeners = new Map<string, Set<HubEventHandler>>();
  readonly #lifecycleListeners = new Set<HubConnectionLifecycleListener>();
  readonly #queue = createPromiseQueue();
  readonly #build: (organizationId?: number) => Promise<HubConnection>;

  constructor(build: (organizationId?: number) => Promise<HubConnection>) {
    this.#build = build;
  }

  connectToHub(organizationId?: number): Promise<HubSessionHandle> {
    return this.inTurn(async () => {
      if (!this.#isConnected() || this.#organizationId !== organizationId) {
        await this.#disconnect();
        await this.#connect(organizationId);
      }
      return { id: this.#sessionId, organizationId };
    });
  }

  disconnectFromHub(clearListeners = false): Promise<void> {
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
    return !!(await this.#command(session, (connection) => connection.send(method, ...args)));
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
    if (!connection || !this.isSessionConnected(session)) return undefined;
    try {
      const answer = await run(connection);
      return session.id === this.#sessionId ? { answer } : undefined;
    } catch (error) {
      // Lost on the way, which the caller sees by the connection; all else is the hub's refusal.
      const isLost = connection !== this.#connection || !this.isSessionConnected(session);
      if (isLost || String(error).includes("Connected' State")) return undefined;
      throw error;
    }
  }

  #isConnected(): boolean {
    return this.getHubConnectionStatus() === "Connected";
  }

  async #connect(organizationId?: number): Promise<void> {
    const connection = await this.#build(organizationId);
    this.#sessionId += 1;
    this.#connection = connection;
    this.#organizationId = organizationId;
    for (const [event, handlers] of this.#listeners)
      for (const handler of handlers) connection.on(event, handler);
    connection.onclose((error) => this.#tell(connection, "onclose", error));
    connection.onreconnecting((error) => this.#tell(connection, "onreconnecting", error));
    connection.onreconnected((id) => this.#tell(connection, "onreconnected", id));
    try {
      await withinLimit(connection.start(), START_LIMIT_MS);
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
    for (const listener of new Set(this.#lifecycleListeners))
      (listener[kind] as ((detail: unknown) => void) | undefined)?.(detail);
  }

  async #disconnect(): Promise<void> {
    const connection = this.#connection;
    if (!connection) return;
    for (const [event, handlers] of this.#listeners)
      for (const handler of handlers) connection.off(event, handler);
    // The package is still sending what was put into its streams a moment ago, and their ends.
    await new Promise((resolve) => setTimeout(resolve, 0));
    await withinLimit(connection.stop(), STOP_LIMIT_MS).catch(() => {
      // Let go of all the same; it ends by itself.
    });
    this.#connection = undefined;
    this.#organizationId = undefined;
    this.#sessionId += 1;
  }
}
