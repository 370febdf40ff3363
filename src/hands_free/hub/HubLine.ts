import type { Clock } from "#/platform/scheduling/clock";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { createLatestOnly } from "#/state/latestOnly";
import type { HandsFreeStopReason } from "../conversationState";
import type { HandsFreeHubConnectionController } from "./HandsFreeHub";
import type { HandsFreeStartSessionRequest } from "./protocol";
import type { Id } from "#/services/records";

const TRIES = 3;
const PAUSE_MS = 600;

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
  onGivenUp(reason: HandsFreeStopReason): void;
}

/** Keeps a conversation's session with the hub, over lost connections too. */
export class HubLine {
  #session?: HubSessionHandle;
  #isUp = false;
  #organizationId?: Id;
  #stopWatching?: () => void;
  readonly #runs = createLatestOnly();

  constructor(private readonly means: LineMeans) {}

  /** Present while the hub takes commands. */
  getSession(): HubSessionHandle | undefined {
    return this.#isUp && this.means.hub.isSessionConnected(this.#session)
      ? this.#session
      : undefined;
  }

  open(organizationId: Id | undefined): void {
    this.#organizationId = organizationId;
    this.#stopWatching ??= this.means.hub.addConnectionLifecycleListener({
      onreconnecting: () => {
        this.#runs.cancel();
        this.#goDown();
      },
      onreconnected: () =>
        void this.#startSession(this.#runs.begin(), "hub_reconnect_session_failed"),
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
    this.#stopWatching?.();
    this.#stopWatching = undefined;
    this.#isUp = false;
    this.#session = undefined;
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
        return this.#startSession(isLatest, onRefusal);
      }
      await new Promise<void>((go) => clock.after(PAUSE_MS * tries, go));
      if (!isLatest()) return;
    }
    this.means.onGivenUp(onNoLine);
  }

  async #startSession(isLatest: () => boolean, onRefusal: HandsFreeStopReason): Promise<void> {
    const session = this.#session;
    if (!session) return;
    const { hub, describeSession } = this.means;
    const isStarted = await hub.startSession(describeSession(), session).catch(() => false);
    if (!isLatest()) return;
    // Lost on the way: what watches the connection goes on from there.
    if (!isStarted && !hub.isSessionConnected(session)) return;
    if (!isStarted) return this.means.onGivenUp(onRefusal);
    this.#isUp = true;
    this.means.onUp(session);
  }

  #goDown(): void {
    this.#isUp = false;
    this.means.onDown();
  }
}
