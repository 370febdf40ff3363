import { wait } from "#/platform/scheduling/wait";
import { ScriptedHubConnection } from "#/testing/ScriptedHubConnection";

/** After this time without messages both ends close the connection. */
const LOST_AFTER_MS = 30_000;

export interface Outage {
  ms: number;
  /** "cut" closes the socket. Else it stays open, but messages stall: both ways, only to the hub, or only from it. */
  kind: "cut" | "both" | "up" | "down";
}

/** The connection between the app and the hub. Stalled messages arrive later, in order. */
export class Line {
  /** The app doesn't reconnect. */
  isLostForGood = false;
  #connection?: ScriptedHubConnection;
  /** Pending during an outage. */
  #up?: Promise<void>;
  #down?: Promise<void>;
  #told: Promise<unknown> = Promise.resolve();

  constructor(private readonly answerMs = 0) {}

  /** `answer` handles commands. `hear` gets the items of uploaded streams, with the stream's number. */
  connect(
    answer: (method: string, details: never) => unknown,
    hear?: (item: string, upload: number) => void,
  ): ScriptedHubConnection {
    const connection = new ScriptedHubConnection();
    this.#connection = connection;
    connection.onSend = async (method) => {
      const details = connection.sent.at(-1)?.[1];
      await this.#up;
      const result = await answer(method, details as never);
      await wait(this.answerMs);
      await this.#down;
      return result ?? null;
    };
    if (hear)
      connection.onItem = async (item, upload) => {
        await this.#up;
        hear(item, upload);
      };
    return connection;
  }

  /** Sends one message after another, each in a task of its own. */
  tell(event: string, payload: object | string): Promise<unknown> {
    const connection = this.#connection!;
    this.#told = this.#told
      .then(() => wait(1))
      .then(() => this.#down)
      .then(() => {
        if (connection.state === "Connected") connection.say(event, payload);
      });
    return this.#told;
  }

  /** For requests that don't go through the hub. */
  async whenOpen(): Promise<void> {
    await this.#up;
    await this.#down;
  }

  async fail({ ms, kind }: Outage): Promise<void> {
    const until = Date.now() + ms;
    if (kind !== "cut") {
      const end = wait(ms);
      if (kind !== "down") this.#up = end;
      if (kind !== "up") this.#down = end;
      if (ms < LOST_AFTER_MS || kind === "up") return;
      await wait(LOST_AFTER_MS);
    }
    if (this.isLostForGood) return this.#connection?.close();
    this.#connection?.lose();
    await wait(until - Date.now() + 100);
    this.#connection?.comeBack();
  }
}
