import { wait } from "#/platform/scheduling/wait";
import { ScriptedHubConnection } from "#/testing/ScriptedHubConnection";

/** Both ends notice by then that nothing comes any more. */
const LOST_AFTER_MS = 30_000;

export interface Outage {
  ms: number;
  /** "cut", or it stalls with its socket open: both ways, or only towards the hub or from it. */
  kind: "cut" | "both" | "up" | "down";
}

/** Between the app and its hub. What is held up arrives later, in order. */
export class Line {
  /** There is no reconnection. */
  isLostForGood = false;
  #connection?: ScriptedHubConnection;
  /** Complete at the end of an outage. */
  #up?: Promise<void>;
  #down?: Promise<void>;
  #told: Promise<unknown> = Promise.resolve();

  constructor(private readonly answerMs = 0) {}

  /** `answer` does what a command asks for, `hear` takes what comes through the stream that was opened as the `upload`-th. */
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

  /** One message after another, so that the app has a moment for each. */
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

  /** For what goes another way than through the hub. */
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
