import { appState } from "#/platform/appState";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { storage } from "#/platform/storage";
import { tryUntilDone } from "#/services/tryUntilDone";

const LONGEST_ANSWER_MS = 20_000;
const MOST_KEPT = 500;
const NOTHING = "[]";

/**
 * Sends messages to a service in order, and stores unsent ones for the next start. The services' own packages do the
 * same, but would add native code to the phone apps and another package to the web app.
 */
export class Outbox<Message extends object> {
  readonly #key: string;
  readonly #mostAtOnce: number;
  readonly #post: (messages: Message[]) => Promise<Response>;
  #waiting: Message[] = [];
  #stored = NOTHING;
  #isSending = false;

  constructor(name: string, mostAtOnce: number, post: (messages: Message[]) => Promise<Response>) {
    this.#key = `lumaro.unsent.${name}`;
    this.#mostAtOnce = mostAtOnce;
    this.#post = post;
    void this.#restore();
  }

  add(message: Message): void {
    this.#waiting.push(message);
    if (this.#waiting.length > MOST_KEPT) this.#waiting.shift();
    // In the background the app may end at any moment.
    if (appState.current() !== "active") this.#save();
    this.#start();
  }

  async #restore(): Promise<void> {
    try {
      this.#stored = (await storage.getItem(this.#key)) || NOTHING;
      this.#waiting.unshift(...(JSON.parse(this.#stored) as Message[]));
    } catch {
      // Unreadable messages are lost. The next save replaces them.
    }
    appState.onHidden(() => this.#save());
    if (this.#waiting.length > 0) this.#start();
  }

  /** The first attempt follows two seconds later, to send several messages at once. */
  #start(): void {
    if (this.#isSending) return;
    this.#isSending = true;
    tryUntilDone(() => this.#send().finally(() => this.#save()));
  }

  /** Gives true once all messages are sent. */
  async #send(): Promise<boolean> {
    while (this.#waiting.length > 0) {
      const batch = this.#waiting.slice(0, this.#mostAtOnce);
      const { status } = await withinLimit(this.#post(batch), LONGEST_ANSWER_MS);
      // With any other status the service would refuse the same messages again, so they are dropped.
      if (status === 429 || status >= 500) return false;
      this.#waiting = this.#waiting.filter((message) => !batch.includes(message));
    }
    this.#isSending = false;
    return true;
  }

  #save(): void {
    const text = JSON.stringify(this.#waiting);
    if (text === this.#stored) return;
    this.#stored = text;
    storage.setManyBeforeEnd({ [this.#key]: text }).catch(() => {
      // The messages stay in memory and are sent while the app is open.
    });
  }
}
