import {
  advanceRecognitionEventCursorAutoplayRevision,
  evaluatePlaybackRequestCursor,
  evaluateRecognitionEventCursor,
  type RecognitionEventCursor,
} from "./eventOrder";
import type { HandsFreeHubConnectionController } from "./HandsFreeHub";
import type {
  EventPosition,
  HandsFreePlaybackRequestedPayload,
  HandsFreeRecognitionPayload,
  HandsFreeStateChangedPayload,
  HandsFreeTurnFinalizedPayload,
} from "./protocol";
import type { Playback } from "../speaking/Playback";
import type { Transcript } from "../turns/Transcript";
import { findTurnByBackendId, type TalkSetting } from "../turns/turns";

interface EventMeans {
  hub: Pick<HandsFreeHubConnectionController, "addHubConnectionListener">;
  transcript: Pick<Transcript, "talk" | "hearSpeech" | "hearTurn" | "nameTurn">;
  playback: Pick<Playback, "play" | "refuse" | "isCancelled">;
  clientSessionId: string;
  describeSetting(): Omit<TalkSetting, "now">;
  /** People are heard now. */
  isListening(): boolean;
  /** What the hub tells now may have begun while nobody was heard. */
  isInDoubt(): boolean;
  /** It has told words that are half of what somebody said. */
  onHalf(): void;
  /** Nothing is played any more. */
  isOver(): boolean;
  onWords(): void;
  /** A sentence is finished. A corrected one isn't new. */
  onTurn(name: string, turn: { isNew: boolean; isToBeSpoken: boolean }): void;
  onState(change: HandsFreeStateChangedPayload): void;
}

/** Lets each of the hub's events pass once, in order, and only while it still matters. */
export class HubEvents {
  #cursor: RecognitionEventCursor = {};
  /** Those in which somebody was cut off. Nobody knows what else is half. */
  readonly #brokenStreams = new Set<string | number>();
  #isBroken = false;
  #isToTell = false;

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
    this.#brokenStreams.clear();
    this.#isBroken = false;
  }

  /** Somebody was cut off: whatever still comes of this stream is unwanted. `isToTell`: if it comes, it was somebody. */
  breakOff(isToTell: boolean): void {
    this.#isBroken = true;
    this.#isToTell = isToTell;
    if (this.#cursor.streamId !== undefined) this.#brokenStreams.add(this.#cursor.streamId);
  }

  /** Somebody speaks through a new stream. Until then all was said before. */
  goOn(): void {
    this.#isBroken = this.#isToTell = false;
  }

  /** Requests made under an older autoplay setting don't count any more. */
  takeAutoplayRevision(revision: number | null | undefined): void {
    this.#cursor = advanceRecognitionEventCursorAutoplayRevision(this.#cursor, revision);
  }

  readonly #hearSpeech = (heard: HandsFreeRecognitionPayload): void => {
    const { isListening, isInDoubt, onHalf, onWords, transcript, describeSetting } = this.means;
    if (!this.#isWanted(heard) || !isListening()) return;
    if (!this.#isNews(heard, "recognizing")) return;
    if (isInDoubt()) return onHalf();
    onWords();
    transcript.hearSpeech(heard, describeSetting());
  };

  readonly #hearTurn = (heard: HandsFreeTurnFinalizedPayload): void => {
    const { transcript, describeSetting, isInDoubt, onHalf, onTurn } = this.means;
    const { talk } = transcript;
    // An empty one says nothing.
    if (!heard.sourceText?.trim()) return;
    const name = transcript.nameTurn(heard);
    const isPlaced = !!heard.sessionId && isGiven(heard.streamId) && isGiven(heard.sequence);
    const isNew = !findTurnByBackendId(talk, name);
    if (isNew ? !this.#isWanted(heard) : !this.#isOurs(heard)) return;
    // A correction may carry the generation of its turn, which is over.
    const place = isNew ? heard : { ...heard, recognitionGeneration: undefined };
    if (talk.discarded.includes(name) || !isPlaced || !this.#isNews(place, "recognized")) return;
    if (isNew && isInDoubt()) return onHalf();
    const part = transcript.hearTurn({ ...heard, turnId: name }, describeSetting());
    onTurn(name, { isNew, isToBeSpoken: !!part?.translatedText });
  };

  readonly #play = (payload: HandsFreePlaybackRequestedPayload): void => {
    const { transcript, playback, isOver } = this.means;
    const { turnId, audioId } = payload;
    if (!turnId || !audioId) return;
    const name = transcript.nameTurn(payload);
    const request = { ...payload, turnId, audioId, name };
    const { talk } = transcript;
    const isCancelled = talk.discarded.includes(name) || playback.isCancelled(name);
    if (!this.#isOurs(payload) || isCancelled || isOver()) return playback.refuse(request);
    const { accepted, nextCursor, reason } = evaluatePlaybackRequestCursor(
      this.#cursor,
      payload,
      !!findTurnByBackendId(talk, name),
    );
    this.#cursor = nextCursor;
    if (accepted) playback.play(request);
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
    return !clientSessionId || clientSessionId === this.means.clientSessionId;
  }

  #isWanted(heard: EventPosition): boolean {
    if (!this.#isOurs(heard)) return false;
    const isWhole = this.#isWhole(heard);
    if (!isWhole && this.#isToTell) {
      this.#isToTell = false;
      this.means.onHalf();
    }
    return isWhole;
  }

  #isWhole(heard: EventPosition): boolean {
    if (this.#isBroken) {
      if (isGiven(heard.streamId) && !this.means.isListening())
        this.#brokenStreams.add(heard.streamId);
      return false;
    }
    if (this.#brokenStreams.size === 0) return true;
    return isGiven(heard.streamId) && !this.#brokenStreams.has(heard.streamId);
  }
}

const isGiven = <T>(value: T | null | undefined): value is T =>
  value !== null && value !== undefined;
