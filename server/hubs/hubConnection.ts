/*
 * Speaks the server's side of SignalR's JSON protocol on one connection. Incoming bytes are
 * decoded, cut into records and parsed; the first record must be the handshake, and later ones
 * call the room's methods or feed their streams. Results, events and close messages go back
 * through `post`, which logs them, while pings and handshake answers go straight to `write`. A
 * scripted answer can replace or delay a call's own result, and `ways` changes timing and limits.
 * Once `over` is set, nothing more is read or posted.
 */
import { StringDecoder } from "node:string_decoder";
import type { RequestLog } from "../contracts";
import {
  HubError,
  hubMessage,
  isRecord,
  recordEnd,
  type HubMessage,
  type Invocation,
} from "./protocol";
import type { HubWays } from "./ways";

const pingMs = 10_000;
/** The client closes a connection after 30 s without a message. */
const rarePingMs = 29_000;
const closingMs = 10_000;
const lateAnswerMs = 1000;
const handshakeMs = 15_000;
const goodbyeMs = 1_000;
/**
 * Exactly 100 streams may be open; the call that opens the 101st closes the connection.
 */
const mostStreams = 100;
export const mostBytes = 16 * 1024 * 1024;
const fewBytes = 32 * 1024;

/** A stream from the client. `item` receives its items. */
interface ClientStream {
  /**
   * Set by the method that reads the stream. Items that come while it is unset are dropped.
   */
  item?: (value: unknown) => void;
}

export interface Call {
  args: unknown[];
  streams: ClientStream[];
  /** Completes the call at once. Otherwise it is completed with null when the method returns. */
  reply(result: unknown): void;
}

/** What a hub does for one connection. */
export interface Room {
  /**
   * A Map finds nothing under names such as "constructor", which a plain object would inherit.
   */
  methods: Map<string, (call: Call) => void>;
  closed(): void;
  /** Called after each result, whether it is the method's own or scripted by a test. */
  answered?(target: string, args: unknown[], result: unknown): void;
  /** Adds the fields that a test left out of an event. */
  complete?(target: string, args: unknown[]): unknown[];
}

/**
 * `error` goes before `result`. With neither, the method itself runs, after `delayMs` if that is
 * given. A result of null counts as a result.
 */
export interface ScriptedAnswer {
  target: string;
  result?: unknown;
  error?: string;
  delayMs?: number;
}

/** A WebSocket or a `PolledLine`. */
export interface Line {
  readonly readyState: number;
  readonly OPEN: number;
  send(text: string): void;
  close(): void;
  terminate(): void;
  on(event: "message", listener: (data: Buffer) => void): unknown;
  on(event: "error" | "close", listener: () => void): unknown;
}

interface ConnectionOptions {
  hub: string;
  id: string;
  log: RequestLog;
  ways: HubWays;
  answerTo(target: string): ScriptedAnswer | undefined;
}

export class HubConnection {
  /**
   * While this is undefined, a call without a scripted answer fails with "There is no method".
   */
  room: Room | undefined;
  readonly ways: HubWays;
  private greeted = false;
  private over = false;
  /**
   * Decoded text after the last record end, waiting for the next frame.
   */
  private rest = "";
  /**
   * Holds back the bytes of a character that is cut between two frames.
   */
  private readonly decoder = new StringDecoder("utf8");
  private readonly streams = new Map<string, ClientStream>();
  private readonly timers = new Set<NodeJS.Timeout>();

  constructor(
    private readonly socket: Line,
    private readonly options: ConnectionOptions,
  ) {
    this.ways = options.ways;
    const isQuiet = this.ways.has("isQuiet");
    const ping = setInterval(() => this.write({ type: 6 }), isQuiet ? rarePingMs : pingMs);
    // The timer isn't cleared by the handshake, so it has to look at `greeted` when it fires.
    const silence = setTimeout(() => this.greeted || this.close("No handshake came"), handshakeMs);
    this.timers.add(ping).add(silence);
    if (this.ways.has("closesInTime") || this.ways.has("closesForGood"))
      this.timers.add(setTimeout(() => this.close(), closingMs));
    socket.on("message", (data) => this.receive(data));
    // The socket closes itself after an error; without a listener the process would end.
    socket.on("error", () => {});
    socket.on("close", () => this.end());
  }

  /** Sends an event. */
  send(target: string, ...args: unknown[]): void {
    this.post({ type: 1, target, arguments: args });
  }

  close(error?: string): void {
    if (this.over) return;
    // Undefined rather than false, so that JSON leaves the field out.
    const allowReconnect = this.ways.has("closesInTime") || undefined;
    // The close message must go out before `end`, because `post` does nothing once `over` is set.
    // Before the handshake the client expects a handshake answer, so the error takes that form.
    if (this.greeted) this.post({ type: 7, error, allowReconnect });
    else this.write({ error: error ?? "The server is closing" });
    this.end();
    this.socket.close();
    // Ends the line if the client hasn't closed it within a second. `unref` keeps this timer from
    // holding the process open.
    setTimeout(() => this.socket.terminate(), goodbyeMs).unref();
  }

  /** Breaks the connection without a close message. */
  cut(): void {
    this.end();
    this.socket.terminate();
  }

  private end(): void {
    // `close` and `cut` come here first and the socket's close event later; the room must be told
    // just once.
    if (this.over) return;
    this.over = true;
    // In Node, `clearTimeout` also stops the ping's interval.
    for (const timer of this.timers) clearTimeout(timer);
    this.streams.clear();
    this.room?.closed();
  }

  private post(message: HubMessage): void {
    if (this.over) return;
    this.note("out", message);
    this.write(message);
  }

  private write(message: object): void {
    if (this.socket.readyState === this.socket.OPEN)
      this.socket.send(JSON.stringify(message) + recordEnd);
  }

  private note(direction: "in" | "out", message: unknown): void {
    this.options.log.add({
      hub: { name: this.options.hub, connectionId: this.options.id, direction, message },
    });
  }

  private receive(data: Buffer): void {
    if (this.over) return;
    // What was kept holds no record end, so the search can begin at the new text. A long message
    // in many frames isn't scanned again for each.
    const searchFrom = this.rest.length;
    this.rest += this.decoder.write(data);
    let start = 0;
    for (
      let end = this.rest.indexOf(recordEnd, searchFrom);
      end >= 0;
      end = this.rest.indexOf(recordEnd, start)
    ) {
      const text = this.rest.slice(start, end);
      start = end + 1;
      this.take(text);
      // A record may have closed the connection; the others in the same frame are then left
      // unread.
      if (this.over) return;
    }
    this.rest = this.rest.slice(start);
    if (this.rest.length > mostBytes) this.close("The message is too long");
  }

  private take(text: string): void {
    if (this.ways.has("takesSmallMessages") && text.length > fewBytes)
      return this.close("The message is too long");
    try {
      let value: unknown;
      try {
        value = JSON.parse(text);
      } catch {
        throw new HubError("The message isn't JSON");
      }
      if (this.greeted) this.handle(value);
      else this.greet(value);
    } catch (error) {
      this.close(this.wordsFor(error));
    }
  }

  private greet(value: unknown): void {
    // Logged before the check, so that a refused handshake is in the log too.
    this.note("in", value);
    if (!isRecord(value) || value.protocol !== "json" || value.version !== 1)
      throw new HubError("Only the protocol json, version 1, is spoken here");
    this.greeted = true;
    this.write({});
  }

  private handle(value: unknown): void {
    const message = hubMessage(value);
    if (message?.type === 6) return;
    this.note("in", value);
    if (message?.type === 1) this.invoke(message);
    else if (message?.type === 2) this.streams.get(message.invocationId)?.item?.(message.item);
    else if (message?.type === 3) this.streams.delete(message.invocationId);
    else if (message?.type === 7) this.close();
  }

  private invoke(message: Invocation): void {
    const { target, invocationId } = message;
    // Without an `invocationId` the client waits for no answer, so none is looked up.
    const scripted = typeof invocationId === "string" ? this.options.answerTo(target) : undefined;
    if (!scripted) return this.run(message);
    const answer = () => {
      if (scripted.error !== undefined) this.complete(message, { error: scripted.error });
      else if (scripted.result !== undefined) this.complete(message, { result: scripted.result });
      else this.run(message);
    };
    if (scripted.delayMs) this.timers.add(setTimeout(answer, scripted.delayMs));
    else answer();
  }

  private complete(
    { target, arguments: args, invocationId }: Invocation,
    outcome: { result: unknown } | { error: string },
  ): void {
    // Both callers get here only with an `invocationId`; the empty string just satisfies the type.
    const answer: HubMessage = { type: 3, invocationId: invocationId ?? "", ...outcome };
    if (this.ways.has("answersLate"))
      this.timers.add(setTimeout(() => this.post(answer), lateAnswerMs));
    else this.post(answer);
    // Runs at once even when the answer itself waits a second, so events the room sends from here
    // go out before it.
    if ("result" in outcome) this.room?.answered?.(target, args, outcome.result);
  }

  private run(message: Invocation): void {
    const { target, arguments: args, invocationId, streamIds } = message;
    const streams = (streamIds ?? []).map((id) => {
      const stream: ClientStream = {};
      // Registered before the method runs, so that the items that follow the call find their
      // stream.
      this.streams.set(id, stream);
      return stream;
    });
    if (this.streams.size > mostStreams) return this.close("Too many streams are open");

    // A call without an id counts as answered from the start, so its result or error is dropped.
    let answered = typeof invocationId !== "string";
    const complete = (outcome: { result: unknown } | { error: string }) => {
      if (answered) return;
      answered = true;
      this.complete(message, outcome);
    };
    try {
      const method = this.room?.methods.get(target);
      if (!method) throw new HubError(`There is no method ${JSON.stringify(target.slice(0, 100))}`);
      method({ args, streams, reply: (result) => complete({ result }) });
      // Has no effect if the method has replied, since the first outcome counts.
      complete({ result: null });
    } catch (error) {
      // An error in a method fails this call alone. One thrown while a stream item is handled
      // reaches `take` and closes the connection.
      complete({ error: this.wordsFor(error) });
    }
  }

  private wordsFor(error: unknown): string {
    // The client is told the text of a `HubError`. Other errors are printed here, and the client
    // learns just that the server failed.
    if (error instanceof HubError) return error.message;
    console.error(`Hub ${this.options.hub}:`, error);
    return "The server failed";
  }
}
