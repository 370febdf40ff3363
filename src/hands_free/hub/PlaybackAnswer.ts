import { type Clock, orNothingAfter } from "#/platform/scheduling/clock";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import type { HandsFreeHubConnectionController } from "./HandsFreeHub";

export const CANCELLED = "client_playback_cancelled";
const LIMIT_MS = 5000;

interface AnswerMeans {
  clock: Clock;
  hub: Pick<
    HandsFreeHubConnectionController,
    "sendPlaybackStarted" | "sendPlaybackCompleted" | "sendPlaybackFailed" | "isSessionConnected"
  >;
}

/** Reports to the hub what became of one request to speak. The app doesn't wait for its replies. */
export class PlaybackAnswer {
  #started?: Promise<boolean>;
  readonly #ack: { turnId: string; audioId: string };

  constructor(
    private readonly means: AnswerMeans,
    { turnId, audioId }: { turnId: string; audioId: string },
    private session?: HubSessionHandle,
  ) {
    this.#ack = { turnId, audioId };
  }

  /** Gives false if the hub has withdrawn the request. A lost connection or a late reply counts as true. */
  start(): Promise<boolean> {
    const { session } = this;
    const { clock, hub } = this.means;
    if (!session) return Promise.resolve(true);
    this.#started ??= orNothingAfter(
      clock,
      LIMIT_MS,
      hub.sendPlaybackStarted(this.#ack, session),
    ).then(
      (answer) => answer !== false || !hub.isSessionConnected(session),
      () => true,
    );
    return this.#started;
  }

  async complete(): Promise<void> {
    if ((await this.start()) && this.session)
      await this.means.hub.sendPlaybackCompleted(this.#ack, this.session).catch(() => false);
  }

  fail(reason = CANCELLED): void {
    if (!this.session) return;
    void this.means.hub
      .sendPlaybackFailed({ ...this.#ack, reason }, this.session)
      .catch(() => false);
  }

  /** Sends no more reports: the connection is lost, and the hub's next session doesn't know the request. */
  forget(): void {
    this.session = undefined;
  }
}
