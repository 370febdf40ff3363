import type { Clock } from "#/platform/scheduling/clock";
import { cancellation, isStreamingTtsCancellation } from "#/platform/speechStream/cancellation";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { createLatestOnly } from "#/state/latestOnly";
import type { ConversationState, HandsFreeStopReason } from "../conversationState";
import type { HandsFreeAudioAdapter } from "../listening/HandsFreeAudioAdapter";
import type { HandsFreeHubConnectionController } from "../hub/HandsFreeHub";
import type { HubSounds } from "./HubSounds";
import type { ListeningGate } from "../listening/ListeningGate";
import {
  CLIENT_TTS_REQUIRED_AUDIO_SOURCE,
  type HandsFreePlaybackRequestedPayload,
} from "../hub/protocol";
import type { Transcript } from "../turns/Transcript";
import {
  changePart,
  findTurnByBackendId,
  type HandsFreeConversationTurn,
  markTurnPlaybackStarted,
  translationOf,
} from "../turns/turns";
import type { Id } from "#/services/records";

/**
 * "finalizing": the hub ends a sentence. "pending": its translation is there, and the request to speak it will come.
 * "cueing": it was spoken, and the cue says that everybody is heard again. Nobody is heard in any but "idle".
 */
type HandsFreeAutoplayPhase =
  | "idle"
  | "finalizing"
  | "pending"
  | "generating"
  | "playing"
  | "cueing";

export type PlaybackRequest = HandsFreePlaybackRequestedPayload & {
  turnId: string;
  audioId: string;
};

interface OpenRequest {
  turnId: string;
  audioId: string;
  session?: HubSessionHandle;
}

interface PlaybackMeans {
  clock: Clock;
  hub: Pick<
    HandsFreeHubConnectionController,
    "sendPlaybackStarted" | "sendPlaybackCompleted" | "sendPlaybackFailed" | "isSessionConnected"
  >;
  getSession(): HubSessionHandle | undefined;
  audio: Pick<
    HandsFreeAudioAdapter,
    "speak" | "playSound" | "playResumeListeningCue" | "playStopListeningCue" | "cancelPlayback"
  >;
  gate: Pick<ListeningGate, "open" | "close">;
  sounds: Pick<HubSounds, "prepare">;
  transcript: Pick<Transcript, "talk" | "change" | "whenChecked">;
  getIds(): { clientSessionId: string; organizationId?: Id };
  onChange(): void;
  /** A translation wasn't heard to its end, and nobody wanted that. */
  onFailure(): void;
  /** Listening can't be switched any more. */
  onStuck(reason: HandsFreeStopReason): void;
}

/** A request that doesn't come by then never will. */
const PENDING_LIMIT_MS = 15_000;
const CANCELLED = "client_playback_cancelled";

/** Speaks each translation when the hub asks for it, while nobody is heard, and then listens again. */
export class Playback {
  #phase: HandsFreeAutoplayPhase = "idle";
  /** The hub's turn that is waited for or spoken. */
  #turnId?: string;
  /** The translation that is heard, or will be in a moment. */
  #spoken?: string;
  /** Not answered yet. The hub hears nobody until it is. */
  #request?: OpenRequest;
  readonly #cancelledTurns = new Set<string>();
  readonly #runs = createLatestOnly();
  #stopCue: Promise<unknown> = Promise.resolve();
  #cancelPendingLimit = () => {};

  constructor(private readonly means: PlaybackMeans) {}

  get phase(): HandsFreeAutoplayPhase {
    return this.#phase;
  }

  /** Its translation is heard, or will be as soon as it can be. */
  isSpeaking(): boolean {
    return this.#phase === "generating" || this.#phase === "playing";
  }

  /** The bubble that people wait for or hear. */
  describe(): ConversationState["playback"] {
    const turn = findTurnByBackendId(this.means.transcript.talk, this.#turnId);
    if (!turn || (this.#phase !== "pending" && !this.isSpeaking())) return undefined;
    const status = this.#phase === "playing" ? "playingAudio" : "generatingAudio";
    return { turnId: turn.id, status };
  }

  get turnId(): string | undefined {
    return this.#turnId;
  }

  /** The hub ends a sentence that will be spoken: the cue says that nobody is heard any more. */
  expectTurn(): void {
    if (this.#phase !== "idle") return;
    this.#wait("finalizing");
    this.#stopCue = this.means.audio.playStopListeningCue("stop-good").catch(() => undefined);
  }

  /** A turn is there. Without a translation there is nothing to wait for, except for that of the one before it. */
  takeTurn(backendTurnId: string, isToBeSpoken: boolean): void {
    if (this.isSpeaking()) return void this.#endOutdated();
    if (this.#isBusy()) return;
    if (!isToBeSpoken) {
      if (this.#phase !== "pending" || this.#turnId === backendTurnId) void this.stopWaiting();
      return;
    }
    this.#turnId = backendTurnId;
    this.#wait("pending");
  }

  /** The hub listens on: no request will come. */
  async stopWaiting(): Promise<void> {
    if (this.#phase !== "finalizing" && this.#phase !== "pending") return;
    await this.#stopCue;
    if (this.#phase === "finalizing" || this.#phase === "pending")
      await this.#listenAgain(this.#runs.begin());
  }

  /** The line is gone, and with it the request for a translation that people wait for: it's spoken all the same. */
  async loseLine(): Promise<void> {
    const turnId = this.#turnId;
    if (this.#phase !== "pending" || !turnId) return this.stopWaiting();
    await this.play({ turnId, audioId: turnId, audioSource: CLIENT_TTS_REQUIRED_AUDIO_SOURCE });
  }

  /** Says no to a request. Whoever asks for a turn that the user has stopped learns that. */
  refuse({ turnId, audioId }: PlaybackRequest, reason = CANCELLED): void {
    this.#fail({ turnId, audioId, session: this.means.getSession() }, reason);
  }

  isCancelled(backendTurnId: string): boolean {
    return this.#cancelledTurns.has(backendTurnId);
  }

  async play(payload: PlaybackRequest): Promise<void> {
    const { turnId, audioId } = payload;
    const isTalking = this.#isBusy();
    this.#answer(CANCELLED);
    const isCurrent = this.#runs.begin();
    const request = { turnId, audioId, session: this.means.getSession() };
    this.#request = request;
    this.#spoken = undefined;
    this.#turnId = turnId;
    this.#show("generating");
    try {
      await this.means.gate.close("playback");
      if (isTalking) await this.means.audio.cancelPlayback();
      await this.#playNewest(payload, isCurrent);
      if (!isCurrent()) return;
      this.#request = undefined;
      // Its answer changes nothing, so nobody waits for it.
      if (request.session)
        void this.means.hub
          .sendPlaybackCompleted({ turnId, audioId }, request.session)
          .catch(() => false);
    } catch (error) {
      if (!isCurrent()) return;
      const isCancelled = isStreamingTtsCancellation(error);
      this.#answer(isCancelled ? CANCELLED : (error as Error)?.message || "unknown_error");
      this.means.onFailure();
    }
    await this.#listenAgain(isCurrent);
  }

  /** Ends it in any phase. Listening comes back without a cue, unless somebody else holds it. */
  async cancel(reason = CANCELLED): Promise<void> {
    if (this.#phase === "idle") return;
    const wasHeard = this.#isBusy();
    if (this.#turnId) this.#cancelledTurns.add(this.#turnId);
    const isCurrent = this.#runs.begin();
    this.#answer(reason);
    if (wasHeard) await this.means.audio.cancelPlayback().catch(() => undefined);
    if (!isCurrent()) return;
    await this.#release(isCurrent);
  }

  forgetCancelledTurns(): void {
    this.#cancelledTurns.clear();
  }

  #isBusy(): boolean {
    return this.isSpeaking() || this.#phase === "cueing";
  }

  #wait(phase: "finalizing" | "pending"): void {
    const isCurrent = this.#runs.begin();
    this.#show(phase);
    this.#cancelPendingLimit = this.means.clock.after(
      PENDING_LIMIT_MS,
      () => void this.stopWaiting(),
    );
    void this.means.gate.close("playback").then((isClosed) => {
      if (!isClosed && isCurrent())
        this.means.onStuck("automatic_playback_listening_suppression_failed");
    });
  }

  /** What the hub corrects meanwhile is said anew: nobody should go by the wrong word. */
  async #playNewest(payload: PlaybackRequest, isCurrent: () => boolean): Promise<void> {
    try {
      await this.#playTurn(payload, isCurrent);
      await this.means.transcript.whenChecked(payload.turnId);
    } catch (error) {
      if (!isCurrent() || !this.#isOutdated()) throw error;
    }
    if (!isCurrent() || !this.#isOutdated()) return;
    this.#spoken = undefined;
    // A sound of the hub's was that of the former words.
    await this.#playNewest(
      { ...payload, audioSource: CLIENT_TTS_REQUIRED_AUDIO_SOURCE },
      isCurrent,
    );
  }

  #isOutdated(): boolean {
    const turn = findTurnByBackendId(this.means.transcript.talk, this.#turnId);
    return this.#spoken !== undefined && !!turn && translationOf(turn) !== this.#spoken;
  }

  async #endOutdated(): Promise<void> {
    if (this.#turnId) await this.means.transcript.whenChecked(this.#turnId);
    if (this.isSpeaking() && this.#isOutdated())
      await this.means.audio.cancelPlayback().catch(() => undefined);
  }

  async #playTurn(payload: PlaybackRequest, isCurrent: () => boolean): Promise<void> {
    const { turnId, audioSource } = payload;
    const { transcript, sounds } = this.means;
    const find = () => findTurnByBackendId(transcript.talk, turnId);
    if (!find()) throw new Error("missing_audio_payload");
    await transcript.whenChecked(turnId);
    const turn = find();
    if (!isCurrent() || !turn) return;
    // The hub's sound is that of one turn, and nobody has heard the others of its bubble.
    if (audioSource === CLIENT_TTS_REQUIRED_AUDIO_SOURCE || turn.parts.length > 1) {
      await this.#stopCue;
      if (isCurrent()) await this.#speak(turn, payload, isCurrent);
      return;
    }
    const sound = await sounds.prepare(payload);
    if (!isCurrent()) return;
    if (!sound) throw new Error("missing_audio_payload");
    transcript.change((talk) => changePart(talk, turnId, (part) => ({ ...part, sound })));
    await this.#stopCue;
    if (!isCurrent()) return;
    if (!(await this.#tellStart(payload))) throw cancellation();
    if (!isCurrent()) return;
    this.#spoken = translationOf(turn);
    this.#start(turn);
    await this.means.audio.playSound(sound);
  }

  async #speak(
    turn: HandsFreeConversationTurn,
    payload: PlaybackRequest,
    isCurrent: () => boolean,
  ): Promise<void> {
    const text = translationOf(turn);
    if (!text) throw new Error("missing_audio_payload");
    this.#spoken = text;
    await this.means.audio.speak({
      ...this.means.getIds(),
      playbackId: `hands-free-auto-${payload.audioId}`,
      text,
      cultureCode: turn.into.voiceCultureCode,
      onStarted: () => {
        if (!isCurrent() || this.#phase === "playing") return;
        void this.#tellStart(payload);
        this.#start(turn);
      },
    });
  }

  #start(turn: HandsFreeConversationTurn): void {
    this.means.transcript.change((talk) => markTurnPlaybackStarted(talk, turn.id));
    this.#show("playing");
  }

  /** Gives false when the hub doesn't want the turn played. A lost line says nothing about that. */
  async #tellStart({ turnId, audioId }: PlaybackRequest): Promise<boolean> {
    const session = this.#request?.session;
    if (!session) return true;
    const { hub } = this.means;
    const isWanted = await hub.sendPlaybackStarted({ turnId, audioId }, session).catch(() => false);
    return isWanted || !hub.isSessionConnected(session);
  }

  async #listenAgain(isCurrent: () => boolean): Promise<void> {
    this.#show("cueing");
    await this.means.audio.playResumeListeningCue().catch(() => undefined);
    if (isCurrent()) await this.#release(isCurrent);
  }

  async #release(isCurrent: () => boolean): Promise<void> {
    const isOpen = await this.means.gate.open("playback");
    if (!isCurrent()) return;
    this.#turnId = undefined;
    this.#show("idle");
    if (!isOpen) this.means.onStuck("automatic_playback_listening_resume_failed");
  }

  #answer(reason: string): void {
    const request = this.#request;
    this.#request = undefined;
    if (request) this.#fail(request, reason);
  }

  #fail(request: OpenRequest, reason: string): void {
    const { session, ...ack } = request;
    if (session)
      void this.means.hub.sendPlaybackFailed({ ...ack, reason }, session).catch(() => false);
  }

  #show(phase: HandsFreeAutoplayPhase): void {
    this.#cancelPendingLimit();
    this.#phase = phase;
    this.means.onChange();
  }
}
