import {
  advanceRecognitionEventCursorAutoplayRevision,
  evaluatePlaybackRequestCursor,
  evaluateRecognitionEventCursor,
  type RecognitionEventCursor,
} from "./eventOrder";
import type { HandsFreeHubConnectionController } from "./HandsFreeHub";
import type { Playback, PlaybackRequest } from "../speaking/Playback";
import type {
  EventPosition,
  HandsFreePlaybackRequestedPayload,
  HandsFreeRecognitionPayload,
  HandsFreeStateChangedPayload,
  HandsFreeTurnFinalizedPayload,
} from "./protocol";
import type { Transcript } from "../turns/Transcript";
import {
  findTurnByBackendId,
  handsFreeTurnMatchesBackendTurnId,
  translationOf,
} from "../turns/turns";

interface EventMeans {
  hub: Pick<HandsFreeHubConnectionController, "addHubConnectionListener">;
  transcript: Pick<Transcript, "talk" | "hearSpeech" | "hearTurn">;
  playback: Pick<Playback, "play" | "refuse" | "isCancelled">;
  getIds(): { clientSessionId: string };
  /** What is said now counts. */
  isListening(): boolean;
  /** What was said before is thrown away, also where the hub hasn't spoken of it yet. */
  isInterrupted(): boolean;
  /** A finished turn may still come for what was said before. */
  isTakingTurns(): boolean;
  /** Why nothing can be played now, if so. */
  whyNotPlay(): string | undefined;
  onWords(): void;
  onTurn(backendTurnId: string, hasTranslation: boolean): void;
  onState(change: HandsFreeStateChangedPayload): void;
}

/** Lets each of the hub's events pass once, in order, and only while it still matters. */
export class HubEvents {
  #cursor: RecognitionEventCursor = {};
  readonly #discardedStreams = new Set<string | number>();

  constructor(private readonly means: EventMeans) {}

  /** The stream whose speech is recognised now. */
  get streamId(): string | number | undefined {
    return this.#cursor.streamId;
  }

  listen(): () => void {
    const { hub } = this.means;
    const removals = [
      hub.addHubConnectionListener("HandsFreeRecognizing", this.#hearSpeech),
      hub.addHubConnectionListener("HandsFreeTurnFinalized", this.#hearTurn),
      hub.addHubConnectionListener("HandsFreePlaybackRequested", this.#play),
      hub.addHubConnectionListener("HandsFreeStateChanged", this.#changeState),
      // An older name for a finished turn. Without a listener the hub package complains.
      hub.addHubConnectionListener("HandsFreeRecognized", () => {}),
    ];
    return () => removals.forEach((remove) => remove());
  }

  /** A new session counts anew, its streams too. */
  reset(): void {
    this.#cursor = {};
    this.#discardedStreams.clear();
  }

  /** Whatever still comes of the speech that is recognised now is unwanted. */
  discardStream(): void {
    if (this.#cursor.streamId !== undefined) this.#discardedStreams.add(this.#cursor.streamId);
  }

  /** Requests made under an older autoplay setting don't count any more. */
  takeAutoplayRevision(revision: number | null | undefined): void {
    this.#cursor = advanceRecognitionEventCursorAutoplayRevision(this.#cursor, revision);
  }

  readonly #hearSpeech = (heard: HandsFreeRecognitionPayload): void => {
    if (!this.means.isListening() || !this.#isWanted(heard)) return;
    if (!this.#isNews(heard, "recognizing")) return;
    this.means.onWords();
    this.means.transcript.hearSpeech(heard);
  };

  readonly #hearTurn = (heard: HandsFreeTurnFinalizedPayload): void => {
    const { transcript, isTakingTurns, onTurn } = this.means;
    const isDiscarded = !!heard.turnId && transcript.talk.discarded.includes(heard.turnId);
    if (isDiscarded || !isTakingTurns() || !this.#isWanted(heard)) return;
    const isPlaced = !!heard.sessionId && isGiven(heard.streamId) && isGiven(heard.sequence);
    if (!isPlaced || !this.#isNews(heard, "recognized")) return;
    const part = transcript.hearTurn(heard);
    // What the hub corrects after it was spoken isn't waited for again.
    const isSpoken = findTurnByBackendId(transcript.talk, part?.backendTurnId)?.hasStartedPlayback;
    onTurn(part?.backendTurnId ?? "", !!part?.translatedText && !isSpoken);
  };

  readonly #play = (payload: HandsFreePlaybackRequestedPayload): void => {
    const { transcript, playback, whyNotPlay } = this.means;
    const { turnId, audioId } = payload;
    if (!turnId || !audioId) return;
    const request: PlaybackRequest = { ...payload, turnId, audioId };
    const { discarded } = transcript.talk;
    if (!this.#isOurs(payload) || discarded.includes(turnId) || playback.isCancelled(turnId))
      return playback.refuse(request);
    const obstacle = whyNotPlay();
    if (obstacle) return playback.refuse(request, obstacle);
    const latest = transcript.talk.turns.filter(translationOf).at(-1);
    const { accepted, nextCursor, reason } = evaluatePlaybackRequestCursor(
      this.#cursor,
      payload,
      handsFreeTurnMatchesBackendTurnId(latest, turnId),
    );
    this.#cursor = nextCursor;
    if (accepted) void playback.play(request);
    else playback.refuse(request, `client_request_rejected_${reason}`);
  };

  readonly #changeState = (change: HandsFreeStateChangedPayload): void => {
    if (change.state) this.means.onState(change);
  };

  #isNews(heard: EventPosition, kind: "recognizing" | "recognized"): boolean {
    const { accepted, nextCursor } = evaluateRecognitionEventCursor(this.#cursor, heard, kind);
    this.#cursor = nextCursor;
    return accepted;
  }

  #isOurs({ clientSessionId }: EventPosition): boolean {
    return !clientSessionId || clientSessionId === this.means.getIds().clientSessionId;
  }

  #isWanted(heard: EventPosition): boolean {
    if (!this.#isOurs(heard)) return false;
    if (this.means.isInterrupted() && isGiven(heard.streamId))
      this.#discardedStreams.add(heard.streamId);
    if (this.#discardedStreams.size === 0) return true;
    return isGiven(heard.streamId) && !this.#discardedStreams.has(heard.streamId);
  }
}

const isGiven = <T>(value: T | null | undefined): value is T =>
  value !== null && value !== undefined;
