import type { Clock } from "#/platform/scheduling/clock";
import { Deferred } from "#/platform/scheduling/Deferred";
import type { Id } from "#/services/records";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { createLatestOnly } from "#/state/latestOnly";
import type { HandsFreeStopReason } from "../conversationState";
import type { HandsFreeHubConnectionController } from "./HandsFreeHub";
import type { HandsFreeStartSessionRequest } from "./protocol";

const TRIES = 3;
const PAUSE_MS = 600;
/** Nobody waits longer for the first word, or without knowing that the line is lost. */
const START_LIMIT_MS = 10_000;
/** By then what people say has no more room. A network that swallows everything never says that it is gone. */
const LOST_LIMIT_MS = 30_000;
/** A line that is lost sooner was cut off at once. */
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
  /** The hub listens, for the first time or once more. */
  onUp(session: HubSessionHandle): void;
  /** Lost; it comes back by itself, or is given up. */
  onDown(): void;
  /** It hasn't come back for a while. */
  onLate(): void;
  onEnd(reason: HandsFreeStopReason): void;
}

/** Keeps a conversation's session with the hub, over lost connections too. */
export class HubLine {
  #session?: HubSessionHandle;
  #upSince?: number;
  #up = new Deferred();
  /** So many in a row were cut off at once. */
  #shortLines = 0;
  #organizationId?: Id;
  #cancelLimit = () => {};
  /** Present once the connection is this conversation's. */
  #stopWatching?: () => void;
  readonly #runs = createLatestOnly();

  constructor(private readonly means: LineMeans) {}

  /** Present while the hub takes commands. */
  getSession(): HubSessionHandle | undefined {
    return this.#upSince !== undefined && this.means.hub.isSessionConnected(this.#session)
      ? this.#session
      : undefined;
  }

  /** Completes at once while the hub takes commands, and else when it does again. */
  whenUp(): Promise<void> {
    return this.#up.promise;
  }

  /** There is one connection for all conversations: the last one may still need it for a moment. */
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
    // Sent all the same, but a hub that doesn't answer holds up nobody.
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
      await new Promise<void>((go) => void clock.after(PAUSE_MS * tries, go));
      if (!isLatest()) return;
    }
    this.means.onEnd(onNoLine);
  }

  async #startSession(onRefusal: HandsFreeStopReason): Promise<void> {
    const isLatest = this.#runs.begin();
    const session = this.#session;
    if (!session) return;
    const { hub, clock, describeSession, onEnd } = this.means;
    // Whatever it is that the hub dislikes, it would dislike it again.
    if (this.#shortLines > TRIES) return onEnd("hub_reconnect_failed");
    const isStarted = await hub.startSession(describeSession(), session).catch(() => false);
    if (!isLatest()) return;
    // Lost on the way: what watches the connection goes on from there.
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
