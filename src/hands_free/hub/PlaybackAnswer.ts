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

/** What becomes of one request to speak, as the hub is told. Nobody waits for what it says to that. */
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

  /** Gives false when the hub doesn't want it heard any more. A lost line says nothing about that, nor a slow answer. */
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

  /** The line is lost. The hub's next session knows nothing of the request, and would say no. */
  forget(): void {
    this.session = undefined;
  }
}
