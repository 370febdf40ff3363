import type { HubConnection, HubEventHandler } from "#/services/hubs/hubConnection";

/** A hub connection that a test controls: it records what was sent, emits events and drops the connection. */
export class ScriptedHubConnection implements HubConnection {
  state = "Disconnected";
  readonly sent: [method: string, ...args: unknown[]][] = [];
  /** The items of each stream, with "end" once it was completed. */
  readonly uploads: unknown[][] = [];
  /** Replace them to fail, or to delay the answer. */
  onStart: () => Promise<void> = async () => {};
  onStop: () => Promise<void> = async () => {};
  onSend: (method: string) => Promise<unknown> = async () => undefined;
  /** Receives the items instead of `uploads`. `upload` is the stream's number, counted from 1. */
  onItem?: (item: string, upload: number) => void;
  readonly #handlers = new Set<[string, HubEventHandler]>();
  readonly #closed: ((error?: Error) => void)[] = [];
  readonly #reconnecting: ((error?: Error) => void)[] = [];
  readonly #reconnected: ((id?: string) => void)[] = [];

  async start(): Promise<void> {
    this.state = "Connecting";
    try {
      await this.onStart();
      this.state = "Connected";
    } catch (error) {
      this.state = "Disconnected";
      throw error;
    }
  }

  async stop(): Promise<void> {
    const wasOpen = this.state !== "Disconnected";
    this.state = "Disconnecting";
    await this.onStop();
    if (wasOpen) this.close();
    else this.state = "Disconnected";
  }

  async send(method: string, ...args: unknown[]): Promise<void> {
    await this.invoke(method, ...args);
  }

  async invoke(method: string, ...args: unknown[]): Promise<unknown> {
    this.sent.push([method, ...args.filter((argument) => !this.#take(argument))]);
    return this.onSend(method);
  }

  #take(argument: unknown): boolean {
    const stream = argument as { subscribe?: (observer: object) => void } | null;
    if (!stream?.subscribe) return false;
    const items: unknown[] = [];
    const upload = this.uploads.push(items);
    stream.subscribe({
      next: (item: unknown) =>
        this.onItem ? this.onItem(item as string, upload) : items.push(item),
      complete: () => {
        items.push("end");
        this.onItem?.("end", upload);
      },
    });
    return true;
  }

  on(event: string, handler: HubEventHandler): void {
    this.#handlers.add([event, handler]);
  }
  off(event: string, handler: HubEventHandler): void {
    for (const entry of this.#handlers)
      if (entry[0] === event && entry[1] === handler) this.#handlers.delete(entry);
  }
  onclose(listener: (error?: Error) => void): void {
    this.#closed.push(listener);
  }
  onreconnecting(listener: (error?: Error) => void): void {
    this.#reconnecting.push(listener);
  }
  onreconnected(listener: (id?: string) => void): void {
    this.#reconnected.push(listener);
  }

  say(event: string, payload: unknown): void {
    for (const [name, handler] of new Set(this.#handlers)) if (name === event) handler(payload);
  }
  /** Drops the connection, which the client then tries to restore. */
  lose(): void {
    this.state = "Reconnecting";
    for (const listener of this.#reconnecting) listener(new Error("lost"));
  }
  comeBack(): void {
    this.state = "Connected";
    for (const listener of this.#reconnected) listener("new");
  }
  close(): void {
    this.state = "Disconnected";
    for (const listener of this.#closed) listener();
  }
}
