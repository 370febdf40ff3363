import { type Clock, orNothingAfter } from "#/platform/scheduling/clock";
import { Deferred } from "#/platform/scheduling/Deferred";
import { isStreamingTtsCancellation } from "#/platform/speechStream/cancellation";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { createLatestOnly } from "#/state/latestOnly";
import type { ConversationState } from "../conversationState";
import type { HandsFreeHubConnectionController } from "../hub/HandsFreeHub";
import {
  CLIENT_TTS_REQUIRED_AUDIO_SOURCE,
  type HandsFreePlaybackRequestedPayload,
} from "../hub/protocol";
import type { HandsFreeAudioAdapter } from "../listening/HandsFreeAudioAdapter";
import type { Listening } from "../listening/Listening";
import type { Transcript } from "../turns/Transcript";
import {
  findTurnByBackendId,
  type HandsFreeConversationTurn,
  handsFreeTurnMatchesBackendTurnId,
  translationOf,
} from "../turns/turns";
import type { TurnVoice } from "./TurnVoice";

/**
 * "waiting": the hub is writing down another sentence, and hears it to the end. "pending": the request to speak the
 * next translation will come. "cueing": all is spoken, and the cue says that everybody is heard again.
 */
type HandsFreeAutoplayPhase = "idle" | "waiting" | "pending" | "generating" | "playing" | "cueing";

type PlaybackRequest = HandsFreePlaybackRequestedPayload & {
  turnId: string;
  audioId: string;
  /** Of the turn, here: the hub may have used its id before. */
  name: string;
};

interface OpenRequest {
  payload: PlaybackRequest;
  session?: HubSessionHandle;
  /** Whether the hub lets it be heard, once it was told. */
  started?: Promise<boolean>;
}

interface PlaybackMeans {
  clock: Clock;
  hub: Pick<
    HandsFreeHubConnectionController,
    "sendPlaybackStarted" | "sendPlaybackCompleted" | "sendPlaybackFailed" | "isSessionConnected"
  >;
  getSession(): HubSessionHandle | undefined;
  audio: Pick<HandsFreeAudioAdapter, "playStopListeningCue" | "cancelPlayback">;
  listening: Pick<Listening, "hearNobodyWhile">;
  transcript: Pick<Transcript, "talk">;
  voice: TurnVoice;
  /** Told by the sound, where the hub doesn't. */
  isSpeaking(): boolean;
  onChange(): void;
  /** A translation wasn't heard to its end, and nobody wanted that. */
  onFailure(error?: unknown): void;
}

/** A request that doesn't come by then never will, nor an answer. */
const REQUEST_LIMIT_MS = 10_000;
const ANSWER_LIMIT_MS = 5000;
/** Whoever goes on speaking is heard for so long, as long as the hub finds new words. */
const LONGEST_SPEECH_MS = 10_000;
export const NEXT_WORD_MS = 1500;
/** Some hubs end a sentence in mid-speech, and soon tell the next one. */
const NEXT_SENTENCE_MS = 500;
const CHECK_MS = 50;
const CANCELLED = "client_playback_cancelled";

/** Speaks the translations in the order in which the hub asks for them, while nobody is heard, and then listens again. */
export class Playback {
  #phase: HandsFreeAutoplayPhase = "idle";
  /** Of the turn that people wait for or hear. */
  #turnName?: string;
  #isAnnounced = false;
  /** When the hub last finished one. */
  #turnAt = -Infinity;
  /** Turns whose requests will come. */
  #expected: string[] = [];
  /** The first one is being spoken. */
  #requests: OpenRequest[] = [];
  /** So many want to hear something else first. */
  #holds = 0;
  readonly #cancelled = new Set<string>();
  readonly #runs = createLatestOnly();
  #run = Promise.resolve();
  #news = new Deferred();

  constructor(private readonly means: PlaybackMeans) {}

  get phase(): HandsFreeAutoplayPhase {
    return this.#phase;
  }

  /** A translation is heard, or will be as soon as it can be. */
  isSpeaking(): boolean {
    return this.#phase === "generating" || this.#phase === "playing";
  }

  /** The turn that people wait for or hear. */
  get turnName(): string | undefined {
    return this.#turnName;
  }

  /** Its bubble. */
  describe(): ConversationState["playback"] {
    const turn = findTurnByBackendId(this.means.transcript.talk, this.#turnName);
    if (!turn || this.#phase === "cueing") return undefined;
    const status = this.#phase === "playing" ? "playingAudio" : "generatingAudio";
    return { turnId: turn.id, status };
  }

  /** The hub has ended a sentence: a cue says so before its translation is heard. */
  announce(): void {
    this.#isAnnounced = true;
  }

  /** A turn is finished. Without a translation there is nothing to wait for, except for that of the one before it. */
  takeTurn(name: string, isToBeSpoken: boolean): void {
    this.#turnAt = this.means.clock.now();
    if (isToBeSpoken) {
      this.#expected.push(name);
      this.means.clock.after(REQUEST_LIMIT_MS, () => {
        if (this.#phase !== "idle" || !this.#expected.includes(name)) return;
        this.#expected = this.#expected.filter((other) => other !== name);
        this.means.onFailure();
      });
    }
    // It may have joined the bubble that is about to be heard.
    void this.means.voice.correct();
    this.#news.resolve();
  }

  /** The hub has told a turn anew. */
  correctTurn(name: string, isToBeSpoken: boolean): void {
    if (!isToBeSpoken) this.#expected = this.#expected.filter((other) => other !== name);
    void this.means.voice.correct();
    this.#news.resolve();
  }

  /** The hub listens on: no request will come. */
  stopWaiting(): void {
    this.#expected = [];
    this.#news.resolve();
  }

  /** The line is gone, and with it whoever asks for what people wait for: it's spoken all the same. */
  loseLine(): void {
    const lost = this.#expected;
    this.stopWaiting();
    // The next session of the hub knows nothing of them, and would say no.
    for (const request of this.#requests) request.session = undefined;
    for (const name of lost)
      this.play({
        name,
        turnId: name,
        audioId: name,
        audioSource: CLIENT_TTS_REQUIRED_AUDIO_SOURCE,
      });
  }

  /** Says no to a request. Whoever asks for a turn that the user has stopped learns that. */
  refuse(payload: PlaybackRequest, reason = CANCELLED): void {
    this.#fail({ payload, session: this.means.getSession() }, reason);
  }

  isCancelled(name: string): boolean {
    return this.#cancelled.has(name);
  }

  play(payload: PlaybackRequest): void {
    const request = { payload, session: this.means.getSession() };
    this.#expected = this.#expected.filter((name) => name !== payload.name);
    // Nobody is kept waiting for what they have heard.
    if (this.#requests.length === 0 && this.#wasHeard(payload.name)) return this.#complete(request);
    this.#requests.push(request);
    this.#tellNews();
  }

  /** Ends all of it in any phase. Listening comes back without a cue, unless somebody else holds it. */
  async cancel(reason = CANCELLED): Promise<void> {
    const phase = this.#phase;
    for (const name of this.#expected) this.#cancelled.add(name);
    for (const request of this.#requests) {
      this.#cancelled.add(request.payload.name);
      this.#fail(request, reason);
    }
    this.#requests = [];
    this.#runs.cancel();
    this.stopWaiting();
    if (phase === "idle") return;
    this.#show("idle");
    if (phase === "generating" || phase === "playing" || phase === "cueing")
      await this.means.audio.cancelPlayback().catch(() => undefined);
    if (phase !== "waiting" && phase !== "cueing") await this.#run;
  }

  /** Its bubble is gone, or somebody wants it to be silent. */
  async discard(turn: HandsFreeConversationTurn): Promise<void> {
    const isOf = (name: string | undefined) => handsFreeTurnMatchesBackendTurnId(turn, name);
    if (isOf(this.#turnName)) {
      this.#holds += 1;
      await this.#cancelOnly(isOf);
      return this.goOn();
    }
    this.#expected = this.#expected.filter((name) => !isOf(name));
    for (const request of this.#requests) if (isOf(request.payload.name)) this.#fail(request);
    this.#requests = this.#requests.filter(({ payload }) => !isOf(payload.name));
    this.#news.resolve();
  }

  /** Somebody wants to hear this one now, or something else: what sounds ends, and the others follow with `goOn`. */
  async giveWay(turn: HandsFreeConversationTurn | undefined): Promise<void> {
    this.#holds += 1;
    const heard = this.isSpeaking() ? this.#turnName : undefined;
    await this.#cancelOnly(
      (name) => name === heard || handsFreeTurnMatchesBackendTurnId(turn, name),
      "manual_playback_superseded",
    );
  }

  goOn(): void {
    this.#holds -= 1;
    this.#tellNews();
  }

  /** What nobody has heard yet of the others is still to be spoken. */
  async #cancelOnly(isOver: (name: string) => boolean, reason?: string): Promise<void> {
    const requests = this.#requests.filter(({ payload }) => !isOver(payload.name));
    const expected = this.#expected.filter((name) => !isOver(name));
    this.#requests = this.#requests.filter((request) => !requests.includes(request));
    this.#expected = this.#expected.filter(isOver);
    const cancelling = this.cancel(reason);
    this.#requests = requests;
    this.#expected = expected;
    await cancelling;
  }

  #tellNews(): void {
    this.#news.resolve();
    const isIdle = this.#phase === "idle" || this.#phase === "cueing";
    if (isIdle && this.#holds === 0 && this.#requests.length > 0) this.#begin();
  }

  #begin(): void {
    this.#run = this.#speakAll(this.#runs.begin());
  }

  async #speakAll(isCurrent: () => boolean): Promise<void> {
    const { listening, audio } = this.means;
    this.#show("waiting");
    await this.#whenWrittenDown(isCurrent);
    if (!isCurrent()) return;
    await listening.hearNobodyWhile(async () => {
      if (this.#isAnnounced) await audio.playStopListeningCue("stop-good").catch(() => undefined);
      this.#isAnnounced = false;
      while (isCurrent()) {
        const [request] = this.#requests;
        if (request) await this.#speak(request, isCurrent);
        else if (this.#expected.length > 0) await this.#whenNews(isCurrent);
        else break;
      }
      if (isCurrent()) this.#show("cueing");
      return isCurrent();
    });
    if (isCurrent()) this.#show("idle");
  }

  /** Whoever is speaking is heard to the end. */
  async #whenWrittenDown(isCurrent: () => boolean): Promise<void> {
    const { clock, transcript, isSpeaking } = this.means;
    const end = clock.now() + LONGEST_SPEECH_MS;
    let waitsUntil = this.#turnAt + NEXT_SENTENCE_MS;
    let text: string | undefined;
    while (isCurrent() && clock.now() < end) {
      const newest = transcript.talk.draft?.sourceText;
      if (newest !== text || isSpeaking())
        waitsUntil = clock.now() + (newest ? NEXT_WORD_MS : NEXT_SENTENCE_MS);
      text = newest;
      if (clock.now() >= waitsUntil) return;
      await new Promise<void>((go) => clock.after(CHECK_MS, go));
    }
  }

  async #whenNews(isCurrent: () => boolean): Promise<void> {
    this.#news = new Deferred();
    this.#turnName = this.#expected[0];
    this.#show("pending");
    const news = this.#news.promise.then(() => true);
    if ((await orNothingAfter(this.means.clock, REQUEST_LIMIT_MS, news)) || !isCurrent()) return;
    if (this.#expected.length > 0) this.means.onFailure();
    this.stopWaiting();
  }

  async #speak(request: OpenRequest, isCurrent: () => boolean): Promise<void> {
    const { payload } = request;
    const { transcript, voice, onFailure } = this.means;
    // What has joined its bubble is spoken with it.
    const turn = findTurnByBackendId(transcript.talk, payload.name);
    const joined = turn?.parts.map(({ backendTurnId }) => backendTurnId) ?? [];
    this.#expected = this.#expected.filter((name) => !joined.includes(name));
    this.#turnName = payload.name;
    this.#show("generating");
    try {
      const isHeard =
        this.#wasHeard(payload.name) ||
        (await voice.speak({
          name: payload.name,
          audio: payload,
          askHub: () => this.#tellStart(request),
          onHeard: () => this.#show("playing"),
          isCurrent,
        }));
      if (isHeard && isCurrent()) this.#complete(request);
    } catch (error) {
      if (!isCurrent()) return;
      const isCut = isStreamingTtsCancellation(error);
      this.#fail(request, isCut ? CANCELLED : (error as Error)?.message || "unknown_error");
      onFailure(error);
    }
    if (isCurrent()) this.#requests.shift();
  }

  #wasHeard(name: string): boolean {
    const turn = findTurnByBackendId(this.means.transcript.talk, name);
    return !!turn?.heardText && turn.heardText === translationOf(turn);
  }

  /** Gives false when the hub doesn't want the turn played. A lost line says nothing about that, nor a slow answer. */
  #tellStart(request: OpenRequest): Promise<boolean> {
    const { session, payload } = request;
    const { hub, clock } = this.means;
    if (!session) return Promise.resolve(true);
    const { turnId, audioId } = payload;
    request.started ??= orNothingAfter(
      clock,
      ANSWER_LIMIT_MS,
      hub.sendPlaybackStarted({ turnId, audioId }, session),
    ).then(
      (answer) => answer !== false || !hub.isSessionConnected(session),
      () => true,
    );
    return request.started;
  }

  /** Nobody waits for the hub's answers. */
  #complete(request: OpenRequest): void {
    const { session, payload } = request;
    const { turnId, audioId } = payload;
    void this.#tellStart(request).then((isWanted) =>
      isWanted && session
        ? this.means.hub.sendPlaybackCompleted({ turnId, audioId }, session).catch(() => false)
        : undefined,
    );
  }

  #fail({ session, payload }: OpenRequest, reason = CANCELLED): void {
    const { turnId, audioId } = payload;
    if (session)
      void this.means.hub
        .sendPlaybackFailed({ turnId, audioId, reason }, session)
        .catch(() => false);
  }

  #show(phase: HandsFreeAutoplayPhase): void {
    this.#phase = phase;
    if (phase === "idle") this.#turnName = undefined;
    this.means.onChange();
  }
}
