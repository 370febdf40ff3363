import { type Clock, orNothingAfter, pause } from "#/platform/scheduling/clock";
import { Deferred } from "#/platform/scheduling/Deferred";
import { isStreamingTtsCancellation } from "#/platform/speechStream/cancellation";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { createLatestOnly } from "#/state/latestOnly";
import type { ConversationState } from "../conversationState";
import type { HandsFreeHubConnectionController } from "../hub/HandsFreeHub";
import type { HubLine } from "../hub/HubLine";
import { CANCELLED, PlaybackAnswer } from "../hub/PlaybackAnswer";
import {
  CLIENT_TTS_REQUIRED_AUDIO_SOURCE,
  type HandsFreePlaybackRequestedPayload,
} from "../hub/protocol";
import type { HandsFreeAudioAdapter } from "../HandsFreeAudioAdapter";
import type { Listening } from "../listening/Listening";
import type { Sentences } from "../listening/Sentences";
import {
  findTurnByBackendId,
  type HandsFreeConversationTurn,
  handsFreeTurnMatchesBackendTurnId,
  translationOf,
} from "../turns/turns";
import { TurnVoice, type VoiceMeans } from "./TurnVoice";

/** "waiting": a translation is to be spoken, but a sentence is being said. */
type HandsFreeAutoplayPhase = "idle" | "waiting" | "generating" | "playing";

type PlaybackRequest = HandsFreePlaybackRequestedPayload & {
  turnId: string;
  audioId: string;
  /** The turn's own name in the app: the hub may use an id twice. */
  name: string;
};

/** A finished turn whose translation is to be spoken. */
interface AwaitedTurn {
  name: string;
  /** Set once the hub has asked for the translation. */
  request?: { audio: HandsFreePlaybackRequestedPayload; answer: PlaybackAnswer };
}
type RequestedTurn = Required<AwaitedTurn>;

interface PlaybackMeans extends VoiceMeans {
  clock: Clock;
  hub: Pick<
    HandsFreeHubConnectionController,
    "sendPlaybackStarted" | "sendPlaybackCompleted" | "sendPlaybackFailed" | "isSessionConnected"
  >;
  line: Pick<HubLine, "getSession">;
  audio: VoiceMeans["audio"] & Pick<HandsFreeAudioAdapter, "playStopListeningCue">;
  listening: Pick<Listening, "muteWhile">;
  sentences: Pick<Sentences, "isUnderWay">;
  onChange(): void;
  /** A translation couldn't be spoken to its end. */
  onFailure(error?: unknown): void;
}

/** If the hub hasn't asked by then, the user is told that the translation isn't spoken. */
const REQUEST_LIMIT_MS = 10_000;
/**
 * Wait for the hub's next request before unmuting the microphone. Without it, a cue plays between two translations.
 */
const NEXT_REQUEST_MS = 1000;
/** After so long the phone interrupts a speaker. */
const LONGEST_SPEECH_MS = 10_000;
/**
 * Some hubs end a text at a comma. Without this wait for the next word, the phone interrupts one sentence in twenty.
 */
const NEXT_CLAUSE_MS = 500;
const CHECK_MS = 50;

/** Speaks the translations that the hub asks for, one after another, with the microphone muted. */
export class Playback {
  #phase: HandsFreeAutoplayPhase = "idle";
  /** Oldest turn first. */
  #queue: AwaitedTurn[] = [];
  /** The turn that is being spoken or prepared. */
  #current?: AwaitedTurn;
  /** The time of the last finished turn. */
  #turnAt = -Infinity;
  /** How many replays have to end first. */
  #pauses = 0;
  #isRunning = false;
  #isClosed = false;
  readonly #cancelled = new Set<string>();
  readonly #runs = createLatestOnly();
  /** Resolves at the next change of the queue or of `#pauses`. */
  #change = new Deferred();

  readonly #voice: TurnVoice;

  constructor(private readonly means: PlaybackMeans) {
    this.#voice = new TurnVoice(means);
  }

  get phase(): HandsFreeAutoplayPhase {
    return this.#phase;
  }

  get turnName(): string | undefined {
    return this.#current?.name;
  }

  /** The bubble that is being spoken or prepared. */
  describe(): ConversationState["playback"] {
    const turn = findTurnByBackendId(this.means.transcript.talk, this.turnName);
    const status = this.#phase === "playing" ? "playingAudio" : "generatingAudio";
    return turn && { turnId: turn.id, status };
  }

  /** Takes a finished turn. */
  takeTurn(name: string, isToBeSpoken: boolean): void {
    this.#turnAt = this.means.clock.now();
    if (isToBeSpoken && !this.#isClosed) {
      const turn = { name };
      this.#queue.push(turn);
      this.#expectRequest(turn);
    }
    // It may have joined the bubble that is being spoken.
    void this.#voice.correct();
  }

  /** Takes the hub's correction of a finished turn. */
  correctTurn(name: string, isToBeSpoken: boolean): void {
    if (!isToBeSpoken)
      this.#queue = this.#queue.filter((turn) => turn.request || turn.name !== name);
    void this.#voice.correct();
  }

  /**
   * The hub reports "listening", so no request will come. After a translation it does so before the next request,
   * too.
   */
  stopWaiting(): void {
    if (!this.#isRunning) this.#queue = this.#queue.filter(({ request }) => request);
  }

  play(payload: PlaybackRequest): void {
    const { name } = payload;
    const request = { audio: payload, answer: this.#answer(payload, this.means.line.getSession()) };
    const awaited = this.#queue.find((turn) => turn.name === name && !turn.request);
    if (awaited) awaited.request = request;
    else this.#queue.push({ name, request });
    this.#tellChange();
  }

  /** Declines a request. */
  refuse(payload: PlaybackRequest, reason?: string): void {
    this.#answer(payload, this.means.line.getSession()).fail(reason);
  }

  /** The user has stopped this turn's translation, but the hub may still ask for it. */
  isCancelled(name: string): boolean {
    return this.#isClosed || this.#cancelled.has(name);
  }

  /** The connection is lost, so no more requests will come. Speaks all finished turns without them. */
  loseLine(): void {
    for (const turn of this.#queue) {
      turn.request?.answer.forget();
      turn.request ??= {
        audio: { audioSource: CLIENT_TTS_REQUIRED_AUDIO_SOURCE },
        answer: this.#answer({ turnId: turn.name, audioId: turn.name }),
      };
    }
    this.#tellChange();
  }

  /** Stops the voice and drops all finished turns. */
  cancel(): Promise<void> {
    return this.#drop(() => true);
  }

  close(): Promise<void> {
    this.#isClosed = true;
    return this.cancel();
  }

  /** Drops a bubble's turns, and stops the voice if it speaks them. */
  discard(turn: HandsFreeConversationTurn): Promise<void> {
    return this.#drop(({ name }) => handsFreeTurnMatchesBackendTurnId(turn, name));
  }

  /** Makes way for a replay, perhaps of this bubble: stops the voice, and speaks the other turns after `resume`. */
  pauseFor(turn: HandsFreeConversationTurn | undefined): Promise<void> {
    this.#pauses += 1;
    return this.#drop(
      (other) => other === this.#current || handsFreeTurnMatchesBackendTurnId(turn, other.name),
      "manual_playback_superseded",
    );
  }

  resume(): void {
    this.#pauses -= 1;
    this.#tellChange();
  }

  #answer(ids: { turnId: string; audioId: string }, session?: HubSessionHandle): PlaybackAnswer {
    return new PlaybackAnswer(this.means, ids, session);
  }

  /** The limit starts again if other turns are being spoken, as the hub asks for one after another. */
  #expectRequest(turn: AwaitedTurn): void {
    this.means.clock.after(REQUEST_LIMIT_MS, () => {
      if (turn.request || !this.#queue.includes(turn)) return;
      if (this.#phase !== "idle") return this.#expectRequest(turn);
      this.#queue = this.#queue.filter((other) => other !== turn);
      this.means.onFailure();
    });
  }

  async #drop(isOver: (turn: AwaitedTurn) => boolean, reason = CANCELLED): Promise<void> {
    const gone = this.#queue.filter(isOver);
    this.#queue = this.#queue.filter((turn) => !gone.includes(turn));
    for (const { name, request } of gone) {
      this.#cancelled.add(name);
      request?.answer.fail(reason);
    }
    const isHeard = !!this.#current && gone.includes(this.#current);
    this.#tellChange();
    if (isHeard) await this.means.audio.cancelPlayback().catch(() => undefined);
  }

  #tellChange(): void {
    this.#change.resolve();
    if (!this.#isRunning && this.#queue.some(({ request }) => request)) void this.#run();
  }

  async #run(): Promise<void> {
    const { listening, audio } = this.means;
    const isLatest = this.#runs.begin();
    this.#isRunning = true;
    this.#show("waiting");
    await this.#whenSentenceEnds();
    await listening.muteWhile(async () => {
      let wantsCue = false;
      let hasAnnounced = false;
      for (let turn = await this.#next(); turn; turn = await this.#next()) {
        if (!hasAnnounced && this.#hasVoice(turn)) {
          hasAnnounced = true;
          await audio.playStopListeningCue("stop-good").catch(() => undefined);
        }
        wantsCue = await this.#speak(turn);
      }
      this.#isRunning = false;
      return wantsCue;
    });
    if (isLatest()) this.#show("idle");
  }

  async #whenSentenceEnds(): Promise<void> {
    const { clock, sentences } = this.means;
    const end = clock.now() + LONGEST_SPEECH_MS;
    const isToWait = () => sentences.isUnderWay() || clock.now() < this.#turnAt + NEXT_CLAUSE_MS;
    while (this.#queue.length > 0 && clock.now() < end && isToWait()) await pause(clock, CHECK_MS);
  }

  async #next(): Promise<RequestedTurn | undefined> {
    this.#current = undefined;
    for (;;) {
      this.#skipHeard();
      const isPaused = this.#pauses > 0;
      const next = this.#queue.find((turn): turn is RequestedTurn => !!turn.request);
      if (next && !isPaused) {
        this.#current = next;
        return next;
      }
      if (this.#queue.length === 0) return undefined;
      this.#change = new Deferred();
      const change = this.#change.promise.then(() => true);
      const wait = isPaused ? change : orNothingAfter(this.means.clock, NEXT_REQUEST_MS, change);
      if (!(await wait)) return undefined;
    }
  }

  /** Drops the turns that were spoken as a part of their bubble. */
  #skipHeard(): void {
    const { talk } = this.means.transcript;
    this.#queue = this.#queue.filter(({ name, request }) => {
      const turn = findTurnByBackendId(talk, name);
      const isHeard = !!turn?.heardText && turn.heardText === translationOf(turn);
      if (isHeard) void request?.answer.complete();
      return !isHeard;
    });
  }

  #hasVoice({ name, request }: RequestedTurn): boolean {
    const turn = findTurnByBackendId(this.means.transcript.talk, name);
    return (
      request.audio.audioSource !== CLIENT_TTS_REQUIRED_AUDIO_SOURCE ||
      !!turn?.into.voiceCultureCode
    );
  }

  /** Gives false if the user stopped it. */
  async #speak(turn: RequestedTurn): Promise<boolean> {
    const { name, request } = turn;
    const isCurrent = () => this.#queue.includes(turn);
    this.#show("generating");
    try {
      const isHeard = await this.#voice.speak({
        name,
        audio: request.audio,
        reportStart: () => request.answer.start(),
        onHeard: () => this.#show("playing"),
        isCurrent,
      });
      if (isHeard && isCurrent()) void request.answer.complete();
    } catch (error) {
      if (isCurrent()) {
        const isCut = isStreamingTtsCancellation(error);
        request.answer.fail(isCut ? CANCELLED : (error as Error)?.message || "unknown_error");
        this.means.onFailure(error);
      }
    }
    const isWanted = isCurrent();
    this.#queue = this.#queue.filter((other) => other !== turn);
    return isWanted;
  }

  #show(phase: HandsFreeAutoplayPhase): void {
    this.#phase = phase;
    this.means.onChange();
  }
}
