import { type Clock, orNothingAfter } from "#/platform/scheduling/clock";
import { Deferred } from "#/platform/scheduling/Deferred";
import { isStreamingTtsCancellation } from "#/platform/speechStream/cancellation";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { createLatestOnly } from "#/state/latestOnly";
import type { ConversationState } from "../conversationState";
import type { HandsFreeHubConnectionController } from "../hub/HandsFreeHub";
import { CANCELLED, PlaybackAnswer } from "../hub/PlaybackAnswer";
import {
  CLIENT_TTS_REQUIRED_AUDIO_SOURCE,
  type HandsFreePlaybackRequestedPayload,
} from "../hub/protocol";
import type { HandsFreeAudioAdapter } from "../listening/HandsFreeAudioAdapter";
import type { Listening } from "../listening/Listening";
import type { Sentences } from "../listening/Sentences";
import type { Transcript } from "../turns/Transcript";
import {
  findTurnByBackendId,
  type HandsFreeConversationTurn,
  handsFreeTurnMatchesBackendTurnId,
  translationOf,
} from "../turns/turns";
import type { TurnVoice } from "./TurnVoice";

/** "waiting": somebody is speaking, and is heard to the end. */
type HandsFreeAutoplayPhase = "idle" | "waiting" | "generating" | "playing";

type PlaybackRequest = HandsFreePlaybackRequestedPayload & {
  turnId: string;
  audioId: string;
  /** Of the turn, here: the hub may have used its id before. */
  name: string;
};

/** A translation that is to be spoken. */
interface AwaitedTurn {
  name: string;
  /** Missing until the hub asks for it. */
  request?: { audio: HandsFreePlaybackRequestedPayload; answer: PlaybackAnswer };
}
type RequestedTurn = Required<AwaitedTurn>;

interface PlaybackMeans {
  clock: Clock;
  hub: Pick<
    HandsFreeHubConnectionController,
    "sendPlaybackStarted" | "sendPlaybackCompleted" | "sendPlaybackFailed" | "isSessionConnected"
  >;
  getSession(): HubSessionHandle | undefined;
  audio: Pick<HandsFreeAudioAdapter, "playStopListeningCue" | "cancelPlayback">;
  listening: Pick<Listening, "hearNobodyWhile">;
  sentences: Pick<Sentences, "isUnderWay">;
  transcript: Pick<Transcript, "talk">;
  voice: TurnVoice;
  onChange(): void;
  /** A translation wasn't heard to its end, and nobody wanted that. */
  onFailure(error?: unknown): void;
}

/** A request that doesn't come by then never will. */
const REQUEST_LIMIT_MS = 10_000;
/** After a translation the hub asks at once for the next one. Without the wait a cue sounds in between. */
const NEXT_REQUEST_MS = 1000;
/** Who goes on speaking is heard for so long. */
const LONGEST_SPEECH_MS = 10_000;
/** Some hubs end a sentence at a comma, and its next word is there by then. Without the wait they halve one in fifty. */
const NEXT_CLAUSE_MS = 500;
const CHECK_MS = 50;

/** Speaks the translations that the hub asks for, one after another, while nobody is heard. */
export class Playback {
  #phase: HandsFreeAutoplayPhase = "idle";
  /** In the order in which the turns were finished. */
  #queue: AwaitedTurn[] = [];
  /** The one that is heard, or will be in a moment. */
  #current?: AwaitedTurn;
  /** When the hub last finished a turn. */
  #turnAt = -Infinity;
  /** So many want to hear something else first. */
  #holds = 0;
  #isRunning = false;
  #isClosed = false;
  readonly #cancelled = new Set<string>();
  readonly #runs = createLatestOnly();
  #news = new Deferred();

  constructor(private readonly means: PlaybackMeans) {}

  get phase(): HandsFreeAutoplayPhase {
    return this.#phase;
  }

  get turnName(): string | undefined {
    return this.#current?.name;
  }

  /** The bubble that is heard, or will be in a moment. */
  describe(): ConversationState["playback"] {
    const turn = findTurnByBackendId(this.means.transcript.talk, this.turnName);
    const status = this.#phase === "playing" ? "playingAudio" : "generatingAudio";
    return turn && { turnId: turn.id, status };
  }

  /** A turn is finished. */
  takeTurn(name: string, isToBeSpoken: boolean): void {
    this.#turnAt = this.means.clock.now();
    if (isToBeSpoken && !this.#isClosed) {
      const turn = { name };
      this.#queue.push(turn);
      this.#expectRequest(turn);
    }
    // It may have joined the bubble that is about to be heard.
    void this.means.voice.correct();
  }

  /** The hub has told a turn anew. */
  correctTurn(name: string, isToBeSpoken: boolean): void {
    if (!isToBeSpoken)
      this.#queue = this.#queue.filter((turn) => turn.request || turn.name !== name);
    void this.means.voice.correct();
  }

  /** The hub listens on: no request will come. Behind a translation it says so before it asks for the next one. */
  stopWaiting(): void {
    if (!this.#isRunning) this.#queue = this.#queue.filter(({ request }) => request);
  }

  play(payload: PlaybackRequest): void {
    const { name } = payload;
    const request = { audio: payload, answer: this.#answer(payload, this.means.getSession()) };
    const awaited = this.#queue.find((turn) => turn.name === name && !turn.request);
    if (awaited) awaited.request = request;
    else this.#queue.push({ name, request });
    this.#tellNews();
  }

  /** Says no to a request. */
  refuse(payload: PlaybackRequest, reason?: string): void {
    this.#answer(payload, this.means.getSession()).fail(reason);
  }

  /** Nobody wants to hear it any more, though the hub may still ask for it. */
  isCancelled(name: string): boolean {
    return this.#isClosed || this.#cancelled.has(name);
  }

  /** The line is gone, and with it the requests that people wait for: all is spoken without them. */
  loseLine(): void {
    for (const turn of this.#queue) {
      turn.request?.answer.forget();
      turn.request ??= {
        audio: { audioSource: CLIENT_TTS_REQUIRED_AUDIO_SOURCE },
        answer: this.#answer({ turnId: turn.name, audioId: turn.name }),
      };
    }
    this.#tellNews();
  }

  /** Falls silent, and speaks nothing of what was said so far. */
  cancel(): Promise<void> {
    return this.#drop(() => true);
  }

  close(): Promise<void> {
    this.#isClosed = true;
    return this.cancel();
  }

  /** Its bubble is gone, or somebody wants it to be silent. */
  discard(turn: HandsFreeConversationTurn): Promise<void> {
    return this.#drop(({ name }) => handsFreeTurnMatchesBackendTurnId(turn, name));
  }

  /** Somebody wants to hear this bubble now, or something else. What sounds ends, and the others follow after `goOn`. */
  giveWay(turn: HandsFreeConversationTurn | undefined): Promise<void> {
    this.#holds += 1;
    return this.#drop(
      (other) => other === this.#current || handsFreeTurnMatchesBackendTurnId(turn, other.name),
      "manual_playback_superseded",
    );
  }

  goOn(): void {
    this.#holds -= 1;
    this.#tellNews();
  }

  #answer(ids: { turnId: string; audioId: string }, session?: HubSessionHandle): PlaybackAnswer {
    return new PlaybackAnswer(this.means, ids, session);
  }

  /** Tells when it doesn't come. While others are heard, it can't. */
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
    this.#tellNews();
    if (isHeard) await this.means.audio.cancelPlayback().catch(() => undefined);
  }

  #tellNews(): void {
    this.#news.resolve();
    if (!this.#isRunning && this.#queue.some(({ request }) => request)) void this.#run();
  }

  async #run(): Promise<void> {
    const { listening, audio } = this.means;
    const isLatest = this.#runs.begin();
    this.#isRunning = true;
    this.#show("waiting");
    await this.#whenNobodySpeaks();
    await listening.hearNobodyWhile(async () => {
      let wantsCue = false;
      let turn = await this.#next();
      if (turn) await audio.playStopListeningCue("stop-good").catch(() => undefined);
      for (; turn; turn = await this.#next()) wantsCue = await this.#speak(turn);
      this.#isRunning = false;
      return wantsCue;
    });
    if (isLatest()) this.#show("idle");
  }

  async #whenNobodySpeaks(): Promise<void> {
    const { clock, sentences } = this.means;
    const end = clock.now() + LONGEST_SPEECH_MS;
    const isToWait = () => sentences.isUnderWay() || clock.now() < this.#turnAt + NEXT_CLAUSE_MS;
    while (this.#queue.length > 0 && clock.now() < end && isToWait())
      await new Promise<void>((go) => clock.after(CHECK_MS, go));
  }

  async #next(): Promise<RequestedTurn | undefined> {
    this.#current = undefined;
    for (;;) {
      this.#skipHeard();
      const isHeld = this.#holds > 0;
      const next = this.#queue.find((turn): turn is RequestedTurn => !!turn.request);
      if (next && !isHeld) {
        this.#current = next;
        return next;
      }
      if (this.#queue.length === 0) return undefined;
      this.#news = new Deferred();
      const news = this.#news.promise.then(() => true);
      const wait = isHeld ? news : orNothingAfter(this.means.clock, NEXT_REQUEST_MS, news);
      if (!(await wait)) return undefined;
    }
  }

  /** With a bubble all is heard that has joined it. */
  #skipHeard(): void {
    const { talk } = this.means.transcript;
    this.#queue = this.#queue.filter(({ name, request }) => {
      const turn = findTurnByBackendId(talk, name);
      const isHeard = !!turn?.heardText && turn.heardText === translationOf(turn);
      if (isHeard) void request?.answer.complete();
      return !isHeard;
    });
  }

  /** Gives whether it was wanted to its end. */
  async #speak(turn: RequestedTurn): Promise<boolean> {
    const { voice, onFailure } = this.means;
    const { name, request } = turn;
    const isCurrent = () => this.#queue.includes(turn);
    this.#show("generating");
    try {
      const isHeard = await voice.speak({
        name,
        audio: request.audio,
        askHub: () => request.answer.start(),
        onHeard: () => this.#show("playing"),
        isCurrent,
      });
      if (isHeard && isCurrent()) void request.answer.complete();
    } catch (error) {
      if (isCurrent()) {
        const isCut = isStreamingTtsCancellation(error);
        request.answer.fail(isCut ? CANCELLED : (error as Error)?.message || "unknown_error");
        onFailure(error);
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
