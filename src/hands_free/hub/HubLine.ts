import { type Clock, pause } from "#/platform/scheduling/clock";
import { Deferred } from "#/platform/scheduling/Deferred";
import type { Id } from "#/services/records";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { createLatestOnly } from "#/state/latestOnly";
import type { HandsFreeStopReason } from "../conversationState";
import type { HandsFreeHubConnectionController } from "./HandsFreeHub";
import type { HandsFreeStartSessionRequest } from "./protocol";

const TRIES = 3;
const PAUSE_MS = 600;
/** Limit for the first connection. After so long without one, `AudioUpload` has no room left. */
const START_LIMIT_MS = 10_000;
/** After so long without a connection the conversation ends. Some networks never report that they are gone. */
const LOST_LIMIT_MS = 30_000;
/** A connection that is lost sooner counts as refused. */
const STEADY_MS = 3000;

interface LineMeans {
  clock: Clock;
  hub: Pick<
    HandsFreeHubConnectionController,
    | "connectToHub"
    | "startSession"
    | "stopSession"
    | "disconnectFromHub"
    | "isSessionConnected"
    | "addConnectionLifecycleListener"
  >;
  describeSession(): HandsFreeStartSessionRequest;
  /** The hub has started its session, after each connection. */
  onUp(session: HubSessionHandle): void;
  /** The connection is lost. `onUp` or `onEnd` follows. */
  onDown(): void;
  /** It has been lost for 10 s. */
  onLate(): void;
  onEnd(reason: HandsFreeStopReason): void;
}

/** Keeps a conversation's session with the hub, and renews it after a lost connection. */
export class HubLine {
  #session?: HubSessionHandle;
  #upSince?: number;
  #up = new Deferred();
  /** How many connections in a row were lost within 3 s. */
  #shortLines = 0;
  #organizationId?: Id;
  #cancelLimit = () => {};
  /** Set once this conversation has the connection. */
  #stopWatching?: () => void;
  readonly #runs = createLatestOnly();

  constructor(private readonly means: LineMeans) {}

  /** Present while the hub takes commands. */
  getSession(): HubSessionHandle | undefined {
    return this.#upSince !== undefined && this.means.hub.isSessionConnected(this.#session)
      ? this.#session
      : undefined;
  }

  /** Completes when the hub takes commands. */
  whenUp(): Promise<void> {
    return this.#up.promise;
  }

  /** All conversations share one connection: the previous one may still need it for its last texts. */
  async open(organizationId: Id | undefined, whenFree: Promise<void>): Promise<void> {
    const { clock, hub, onEnd } = this.means;
    if (organizationId === undefined) return onEnd("hub_connect_failed");
    this.#organizationId = organizationId;
    const isWanted = this.#runs.begin();
    this.#cancelLimit = clock.after(START_LIMIT_MS, () => onEnd("hub_connect_failed"));
    await whenFree;
    if (!isWanted()) return;
    this.#stopWatching = hub.addConnectionLifecycleListener({
      onreconnecting: () => {
        this.#runs.cancel();
        this.#goDown();
      },
      onreconnected: () => void this.#startSession("hub_reconnect_session_failed"),
      onclose: () => {
        this.#goDown();
        void this.#establish("hub_reconnect_failed", "hub_reconnect_session_failed");
      },
    });
    void this.#establish("hub_connect_failed", "session_start_failed");
  }

  async close(): Promise<void> {
    const session = this.#session;
    this.#runs.cancel();
    this.#cancelLimit();
    this.#upSince = undefined;
    this.#session = undefined;
    if (!this.#stopWatching) return;
    this.#stopWatching();
    this.#stopWatching = undefined;
    // Doesn't wait for the answer.
    if (session) void this.means.hub.stopSession(session).catch(() => false);
    await this.means.hub.disconnectFromHub();
  }

  async #establish(onNoLine: HandsFreeStopReason, onRefusal: HandsFreeStopReason): Promise<void> {
    const isLatest = this.#runs.begin();
    const { hub, clock } = this.means;
    for (let tries = 1; tries <= TRIES; tries += 1) {
      const session = await hub.connectToHub(this.#organizationId).catch(() => undefined);
      if (!isLatest()) return;
      if (hub.isSessionConnected(session)) {
        this.#session = session;
        return this.#startSession(onRefusal);
      }
      await pause(clock, PAUSE_MS * tries);
      if (!isLatest()) return;
    }
    this.means.onEnd(onNoLine);
  }

  async #startSession(onRefusal: HandsFreeStopReason): Promise<void> {
    const isLatest = this.#runs.begin();
    const session = this.#session;
    if (!session) return;
    const { hub, clock, describeSession, onEnd } = this.means;
    // The hub closes each connection at once, so another try won't help.
    if (this.#shortLines > TRIES) return onEnd("hub_reconnect_failed");
    const isStarted = await hub.startSession(describeSession(), session).catch(() => false);
    if (!isLatest()) return;
    // The connection was lost meanwhile, and its listener goes on from there.
    if (!isStarted && !hub.isSessionConnected(session)) return;
    if (!isStarted) return onEnd(onRefusal);
    this.#cancelLimit();
    this.#upSince = clock.now();
    this.#up.resolve();
    this.means.onUp(session);
  }

  #goDown(): void {
    const { clock, onDown, onLate, onEnd } = this.means;
    if (this.#upSince !== undefined) {
      const cancels = [
        clock.after(START_LIMIT_MS, onLate),
        clock.after(LOST_LIMIT_MS, () => onEnd("hub_reconnect_failed")),
      ];
      this.#cancelLimit = () => cancels.forEach((cancel) => cancel());
    }
    const wasSteady = clock.now() >= (this.#upSince ?? Infinity) + STEADY_MS;
    this.#shortLines = wasSteady ? 0 : this.#shortLines + 1;
    if (this.#upSince !== undefined) this.#up = new Deferred();
    this.#upSince = undefined;
    onDown();
  }
}
