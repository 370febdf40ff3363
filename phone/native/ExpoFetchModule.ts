// expo/fetch. The systems treat an interrupted response differently, and neither tells the app.
import { type Head, request } from "../machine/http";
import { expoModule } from "../machine/modules";
import { isIos } from "../machine/phone";

type State =
  | "initialized"
  | "started"
  | "head"
  | "streaming"
  | "cancelled"
  | "completed"
  | "failed";

const failure = (message: string) => Object.assign(new Error(message), { code: "ERR_FETCH" });

expoModule("ExpoFetchModule", () => {
  class NativeResponse extends expo.SharedObject<Record<string, (body?: unknown) => void>> {
    /**
     * Each entry returns true once it has resolved its promise, and the state setter then drops
     * it.
     */
    private waiting: ((state: State) => boolean)[] = [];
    /**
     * Body bytes that arrived after the head but before the app began to stream.
     */
    private queued: Uint8Array[] = [];
    private now: State = "initialized";
    head: Head | null = null;
    error: Error | null = null;

    get state() {
      return this.now;
    }
    /**
     * The state changes at once, but waiters are told in a microtask, with the value of this
     * assignment and not the latest one. Two changes in a row are therefore both told, in order: a
     * waiter for "head" still resolves if the response fails immediately afterwards.
     */
    set state(state: State) {
      this.now = state;
      queueMicrotask(() => {
        this.waiting = this.waiting.filter((told) => !told(state));
      });
    }

    waitFor(states: State[]): Promise<State> {
      // A state that has already been reached may not be told again, so the present one is checked
      // before waiting.
      if (states.includes(this.now)) return Promise.resolve(this.now);
      return new Promise((resolve) => {
        this.waiting.push((state) => {
          if (!states.includes(state)) return false;
          resolve(state);
          return true;
        });
      });
    }

    private takeQueued(): Uint8Array {
      // The copy matters: Buffer.concat can return a view into Node's larger shared pool, while
      // `arrayBuffer()` hands out the whole underlying buffer.
      const all = new Uint8Array(Buffer.concat(this.queued));
      this.queued = [];
      return all;
    }

    get _rawHeaders() {
      return this.head?.headers ?? [];
    }
    get status() {
      return this.head?.status ?? -1;
    }
    get statusText() {
      return this.head?.statusText ?? "";
    }
    get url() {
      return this.head?.url ?? "";
    }
    get redirected() {
      return this.head?.isRedirect ?? false;
    }

    async startStreaming(): Promise<Uint8Array | null> {
      // The body had ended before streaming began, so all of it is returned at once and no data
      // event is sent.
      if (this.now === "completed") return this.takeQueued();
      if (this.now !== "head") return null;
      // The state changes before the queued bytes are emitted. Later chunks then go straight out
      // through `receive`, behind the queued ones.
      this.state = "streaming";
      this.emit("didReceiveResponseData", this.takeQueued());
      return null;
    }
    async cancelStreaming(): Promise<void> {
      if (this.now === "streaming") this.state = "cancelled";
    }
    /** iOS rejects an interrupted response. */
    private async takeAll(): Promise<Uint8Array> {
      const state = await this.waitFor(isIos ? ["completed", "failed"] : ["completed"]);
      if (state === "failed") throw this.error ?? failure("Unknown error");
      return this.takeQueued();
    }
    async arrayBuffer(): Promise<ArrayBuffer> {
      return (await this.takeAll()).buffer as ArrayBuffer;
    }
    async text(): Promise<string> {
      return Buffer.from(await this.takeAll()).toString("utf8");
    }

    receive(bytes: Uint8Array): void {
      // Outside "head" and "streaming" the bytes are dropped, for example after the app has
      // cancelled the stream.
      if (this.now === "head") this.queued.push(bytes);
      else if (this.now === "streaming") this.emit("didReceiveResponseData", bytes);
    }

    finish(): void {
      // After a failure or an earlier end nothing more happens, so the app isn't told twice that
      // the response can be finalized.
      if (!["head", "streaming", "cancelled"].includes(this.now)) return;
      // A cancelled stream also ends as "completed", but without this event.
      if (this.now === "streaming") this.emit("didComplete");
      this.state = "completed";
      this.emit("readyForJSFinalization");
    }

    fail(message: string, isCancelled = false): void {
      // Whether a head arrived decides if the app already holds a response: without one, `start`
      // rejects and there is no body to read.
      const hadHead = this.head !== null;
      this.error = failure(message);
      if (this.now === "streaming") this.emit("didFailWithError", message);
      this.state = "failed";
      // Android ends a complete and an interrupted response in the same way: `text()` gives what has arrived.
      if (!isIos && hadHead) this.state = "completed";
      // Only one case stays silent: a request cancelled on Android before its head arrived.
      if (isIos || !isCancelled || hadHead) this.emit("readyForJSFinalization");
    }
  }

  class NativeRequest extends expo.SharedObject {
    private stop = () => {};
    constructor(readonly response: NativeResponse) {
      super();
    }

    /**
     * Resolves when the head arrives, not when the body is complete. The body follows through
     * `receive` and `finish`.
     */
    async start(
      url: string,
      init: { method: string; headers: [string, string][]; redirect: string },
      body: Uint8Array | null,
    ): Promise<void> {
      const { response } = this;
      response.state = "started";
      this.stop = request(
        {
          url,
          method: init.method,
          headers: init.headers,
          body,
          followsRedirects: init.redirect === "follow",
        },
        {
          onHead: (head) => {
            // The request is stopped before `head` is set, so the response counts as one that
            // never had a head and `start` rejects.
            if (head.isRedirect && init.redirect === "error") {
              this.stop();
              return response.fail("Redirect is not allowed when redirect mode is 'error'");
            }
            response.head = head;
            response.state = "head";
          },
          onData: (bytes) => response.receive(bytes),
          onEnd: () => response.finish(),
          onFail: (message) => response.fail(message),
        },
      );
      if ((await response.waitFor(["head", "failed"])) === "failed")
        throw response.error ?? failure("Unknown error");
    }

    async cancel(): Promise<void> {
      this.stop();
      this.response.fail("Fetch request has been canceled", true);
    }
  }

  return { NativeRequest, NativeResponse };
});
