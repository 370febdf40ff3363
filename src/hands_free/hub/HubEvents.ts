import type { Listening } from "../listening/Listening";
import type { Playback } from "../speaking/Playback";
import type { Transcript } from "../turns/Transcript";
import { findTurnByBackendId, type TalkSetting } from "../turns/turns";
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

interface EventMeans {
  hub: Pick<HandsFreeHubConnectionController, "addHubConnectionListener">;
  listening: Pick<Listening, "takePartialText" | "takeFinalText">;
  transcript: Pick<Transcript, "talk" | "hearSpeech" | "hearTurn" | "nameTurn">;
  playback: Pick<Playback, "takeTurn" | "correctTurn" | "play" | "refuse" | "isCancelled">;
  clientSessionId: string;
  describeSetting(): TalkSetting;
  onState(change: HandsFreeStateChangedPayload): void;
}

/** Takes the hub's events: each once, in order, and only those of this conversation. */
export class HubEvents {
  #cursor: RecognitionEventCursor = {};

  constructor(private readonly means: EventMeans) {}

  /** The stream whose speech is recognised now. */
  get streamId(): string | number | undefined {
    return this.#cursor.streamId;
  }

  listen(): () => void {
    const { hub, onState } = this.means;
    const removals = [
      hub.addHubConnectionListener("HandsFreeRecognizing", this.#hearSpeech),
      hub.addHubConnectionListener("HandsFreeTurnFinalized", this.#hearTurn),
      hub.addHubConnectionListener("HandsFreePlaybackRequested", this.#play),
      hub.addHubConnectionListener("HandsFreeStateChanged", onState),
      // An older name for a finished turn. Without a listener the hub package complains.
      hub.addHubConnectionListener("HandsFreeRecognized", () => {}),
    ];
    return () => removals.forEach((remove) => remove());
  }

  /** Each session of the hub counts its events from 1. */
  reset(): void {
    this.#cursor = {};
  }

  /** Requests made under an older autoplay setting don't count any more. */
  takeAutoplayRevision(revision: number | null | undefined): void {
    this.#cursor = advanceRecognitionEventCursorAutoplayRevision(this.#cursor, revision);
  }

  readonly #hearSpeech = (heard: HandsFreeRecognitionPayload): void => {
    const { listening, transcript, describeSetting } = this.means;
    if (!this.#isOurs(heard) || !this.#isNews(heard, "recognizing")) return;
    if (!listening.takePartialText(heard)) return;
    transcript.hearSpeech(heard, describeSetting());
  };

  readonly #hearTurn = (heard: HandsFreeTurnFinalizedPayload): void => {
    const { listening, transcript, playback, describeSetting } = this.means;
    // Some hubs send empty texts for noise.
    if (!heard.sourceText?.trim() || !this.#isOurs(heard)) return;
    const name = transcript.nameTurn(heard);
    const isNew = !findTurnByBackendId(transcript.talk, name);
    if (transcript.talk.discarded.includes(name)) return;
    const isPlaced = !!heard.sessionId && isGiven(heard.streamId) && isGiven(heard.sequence);
    // A correction may carry the generation of its turn, which is over.
    const place = isNew ? heard : { ...heard, recognitionGeneration: undefined };
    if (!isPlaced || !this.#isNews(place, "recognized")) return;
    if (isNew && !listening.takeFinalText(heard)) return;
    const setting = describeSetting();
    const part = transcript.hearTurn({ ...heard, turnId: name }, setting);
    const isToBeSpoken = !!part?.translatedText && setting.autoplayExpected;
    if (isNew) playback.takeTurn(name, isToBeSpoken);
    else playback.correctTurn(name, isToBeSpoken);
  };

  readonly #play = (payload: HandsFreePlaybackRequestedPayload): void => {
    const { transcript, playback } = this.means;
    const { turnId, audioId } = payload;
    if (!turnId || !audioId) return;
    const name = transcript.nameTurn(payload);
    const request = { ...payload, turnId, audioId, name };
    const { talk } = transcript;
    const isCancelled = talk.discarded.includes(name) || playback.isCancelled(name);
    if (!this.#isOurs(payload) || isCancelled) return playback.refuse(request);
    const { accepted, nextCursor, reason } = evaluatePlaybackRequestCursor(
      this.#cursor,
      payload,
      !!findTurnByBackendId(talk, name),
    );
    this.#cursor = nextCursor;
    if (accepted) playback.play(request);
    else playback.refuse(request, `client_request_rejected_${reason}`);
  };

  #isNews(heard: EventPosition, kind: "recognizing" | "recognized"): boolean {
    const { accepted, nextCursor } = evaluateRecognitionEventCursor(this.#cursor, heard, kind);
    this.#cursor = nextCursor;
    return accepted;
  }

  #isOurs({ clientSessionId }: EventPosition): boolean {
    return !clientSessionId || clientSessionId === this.means.clientSessionId;
  }
}

const isGiven = <T>(value: T | null | undefined): value is T =>
  value !== null && value !== undefined;
