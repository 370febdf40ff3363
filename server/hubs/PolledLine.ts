import { EventEmitter } from "node:events";
import type { ServerResponse } from "node:http";

/** Replaces a WebSocket by long polling: the client keeps requesting new messages, and posts its own. */
export class PolledLine extends EventEmitter {
  readonly OPEN = 1;
  readyState = 1;
  private unsent = "";
  private poll: ServerResponse | undefined;

  /** Holds the request until there is a message. The first one is answered at once, which opens the connection. */
  wait(poll: ServerResponse, isFirst: boolean): void {
    this.poll?.end();
    this.poll = poll;
    poll.once("close", () => {
      if (this.poll === poll) this.poll = undefined;
    });
    if (isFirst || this.unsent) this.flush();
  }

  send(text: string): void {
    this.unsent += text;
    this.flush();
  }

  close(): void {
    this.poll?.end();
    this.end();
  }

  terminate(): void {
    this.poll?.destroy();
    this.end();
  }

  private flush(): void {
    if (!this.poll) return;
    this.poll.end(this.unsent);
    this.poll = undefined;
    this.unsent = "";
  }

  private end(): void {
    if (this.readyState !== this.OPEN) return;
    this.readyState = 3;
    this.emit("close");
  }
}
