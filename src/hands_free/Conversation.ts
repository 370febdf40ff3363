import type { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import { DEFAULT_HANDS_FREE_RECOGNIZER_MODE } from "./handsFreeSettings";
import { createLatestOnly } from "#/state/latestOnly";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";
import type { Watchable } from "#/platform/Watched";
import { ConversationLog } from "./ConversationLog";
import type { ConversationMeans } from "./ConversationMeans";
import type {
  ConversationActivity,
  ConversationControls,
  ConversationState,
  HandsFreeSessionStatus,
  HandsFreeStopReason,
} from "./conversationState";
import { HubSounds } from "./speaking/HubSounds";
import { Replay } from "./speaking/Replay";
import { Session } from "./Session";
import { ShownState } from "./ShownState";
import { type Direction, directionOf } from "./turns/languageSides";
import { createTurnsView } from "./turns/shownTurns";
import { Transcript } from "./turns/Transcript";
import {
  discardTurn,
  findTurn,
  findTurnByBackendId,
  type HandsFreeConversationTurn,
  handsFreeTurnMatchesBackendTurnId,
  markTurnPlaybackStarted,
  type Talk,
  type TalkSetting,
} from "./turns/turns";

/** Two people talk: it hears them, shows and speaks what they say in the other's language, and listens on. */
export class Conversation implements ConversationControls {
  readonly state: ShownState<ConversationState>;
  readonly amplitude: Watchable<number>;
  #recognizerMode: HandsFreeRecognizerMode = DEFAULT_HANDS_FREE_RECOGNIZER_MODE;
  #discardingTurnId?: string;
  #hasSpoken = false;
  #close = () => {};
  #forget = () => {};
  /** Of what was typed: who has gone on doesn't hear it spoken any more. */
  readonly #submissions = createLatestOnly();
  readonly #drawTurns = createTurnsView();
  readonly #transcript: Transcript;
  readonly #replay: Replay;
  readonly #session: Session;

  constructor(private readonly means: ConversationMeans) {
    this.state = new ShownState(() => this.#describe(), means.clock);
    const log = new ConversationLog(means.logEvent, means.clock.now);
    const sounds = new HubSounds(means);
    const describeSetting = () => this.#describeSetting();
    const onChange = () => {
      this.#hasSpoken ||=
        this.#session.playback.phase === "playing" || replay.current?.status === "playingAudio";
      this.state.change();
    };
    const getIds = () => ({
      clientSessionId: this.#session.clientSessionId,
      organizationId: means.getSettings().organizationId,
    });
    const shared = { ...means, log, sounds, describeSetting, onChange, getIds };
    const transcript = new Transcript(shared);
    const replay = new Replay({ ...shared, onFailure: means.tellSilentTranslation });
    this.#transcript = transcript;
    this.#replay = replay;
    this.#session = new Session({ ...shared, transcript, replay });
    this.amplitude = this.#session.listening.amplitude;
  }

  open({ recognizerMode }: { recognizerMode: HandsFreeRecognizerMode }): () => void {
    this.#close();
    this.#forget();
    this.#recognizerMode = recognizerMode;
    this.#hasSpoken = false;
    this.#session.listening.answers.forget();
    const unfollow = this.#session.follow();
    const close = () => {
      if (this.#close !== close) return;
      this.#close = () => {};
      // Who presses stop and leaves at once has still said what the hub is writing down.
      void this.leave("screen_blur").then(forget);
    };
    const forget = () => {
      if (this.#forget !== forget) return;
      this.#forget = () => {};
      unfollow();
      this.#transcript.forget();
    };
    this.#close = close;
    this.#forget = forget;
    this.state.change();
    return close;
  }

  start(): Promise<boolean> {
    return this.#session.start();
  }

  stop(): Promise<void> {
    return this.leave("stop_pressed");
  }

  finish(): void {
    void this.leave("done_pressed");
  }

  leave(reason: HandsFreeStopReason): Promise<void> {
    this.#submissions.cancel();
    return this.#session.leave(reason);
  }

  submitText(text: string, role: LiveTranslateRole): Promise<void> {
    return this.#speakOnceTranslated(this.#transcript.submit(text, role));
  }

  retryTranslation(turnId: string): Promise<void> {
    return this.#speakOnceTranslated(this.#transcript.translate(turnId));
  }

  async replay(turnId: string): Promise<void> {
    const isLatest = this.#submissions.begin();
    // Who presses stop may want to hear the last sentence again.
    await this.#session.whenEnded();
    const turn = findTurn(this.#transcript.talk, turnId);
    if (!turn || this.#discardingTurnId || !isLatest()) return;
    const { playback } = this.#session;
    if (this.#replay.current?.turnId === turnId) await this.#replay.stop();
    else if (playback.isSpeaking() && handsFreeTurnMatchesBackendTurnId(turn, playback.turnId)) {
      // What is said next doesn't join it, which would have it spoken after all.
      this.#transcript.change((talk) => markTurnPlaybackStarted(talk, turn.id));
      await playback.cancel();
    } else await this.#speak(turn);
  }

  async discard(turnId: string): Promise<void> {
    if (this.#discardingTurnId) return;
    const shown = this.state.get().turns.find(({ id }) => id === turnId);
    this.#showDiscarding(turnId);
    if (shown?.bubbleState !== "preview")
      await this.#discardTurn(findTurn(this.#transcript.talk, turnId));
    else if (this.#canDiscardDraft()) await this.#session.discardSpeech();
    this.#showDiscarding(undefined);
  }

  async #discardTurn(turn: HandsFreeConversationTurn | undefined): Promise<void> {
    if (!turn) return;
    const { playback } = this.#session;
    this.#transcript.change((talk) => discardTurn(talk, turn.id));
    if (this.#replay.current?.turnId === turn.id) await this.#replay.stop();
    if (handsFreeTurnMatchesBackendTurnId(turn, playback.turnId)) await playback.cancel();
  }

  async #speakOnceTranslated(
    translating: Promise<HandsFreeConversationTurn | undefined>,
  ): Promise<void> {
    const isLatest = this.#submissions.begin();
    const turn = await translating;
    // Somebody may have begun to speak meanwhile, and would have to say it again.
    await this.#session.whenEnded();
    while (this.#isBusy()) await this.#whenChanged();
    if (turn && isLatest() && this.means.getSettings().autoplay) await this.#speak(turn);
  }

  /** Somebody speaks, or will in a moment. */
  #isBusy(): boolean {
    const { playback } = this.#session;
    if (this.#session.isStarting()) return true;
    return (
      this.#session.isRunning() && (!!this.#transcript.talk.draft || playback.phase !== "idle")
    );
  }

  #whenChanged(): Promise<void> {
    return new Promise((go) => {
      const stop = this.state.subscribe(() => {
        stop();
        go();
      });
    });
  }

  async #speak(turn: HandsFreeConversationTurn): Promise<void> {
    this.#transcript.change((talk) => markTurnPlaybackStarted(talk, turn.id));
    const play = async () => {
      // It may have been discarded while the others fell silent.
      const current = findTurn(this.#transcript.talk, turn.id);
      return !!current && this.#replay.play(current);
    };
    await (this.#session.isRunning() ? this.#session.interrupt(play) : play());
  }

  #canDiscardDraft(): boolean {
    return this.#session.isHearing(this.#transcript.talk.draft?.recognitionStreamId);
  }

  #showDiscarding(turnId: string | undefined): void {
    this.#discardingTurnId = turnId;
    this.state.change();
  }

  #describeSetting(): Omit<TalkSetting, "now"> | undefined {
    const { sides, checksPhrases } = this.means.getSettings();
    const { isAutoplayOn: autoplayExpected, clientSessionId } = this.#session;
    const recognizerMode = this.#recognizerMode;
    return sides && { sides, recognizerMode, checksPhrases, autoplayExpected, clientSessionId };
  }

  #getActivity(status: HandsFreeSessionStatus): ConversationActivity {
    const { listening, playback, isFresh } = this.#session;
    const isReplaying = this.#replay.current?.status === "playingAudio";
    if (status === "stopping" || status === "error") return "stopping";
    if (isReplaying || playback.phase === "playing" || playback.phase === "cueing")
      return "speaking";
    if (status === "idle") return "off";
    // What is said before the first connection waits for it. Later nobody knows how long that will take.
    if (listening.isHearing() && (isFresh || status !== "starting")) return "listening";
    // The hub may be ready before the microphone and its cue are.
    return status === "starting" || status === "listening" ? "starting" : "thinking";
  }

  /** For whom that is what somebody is saying or has just said. */
  #getDirection({ draft }: Talk): Direction | undefined {
    const { sides } = this.means.getSettings();
    return sides && draft && directionOf(draft.speaker, sides);
  }

  #describe(): ConversationState {
    const session = this.#session;
    const { talk } = this.#transcript;
    const status = session.isStarting() && !session.isRunning() ? "starting" : session.status;
    const playback = this.#replay.current ?? session.playback.describe();
    const heard =
      findTurn(talk, playback?.turnId) ??
      findTurnByBackendId(talk, session.playback.turnId) ??
      this.#getDirection(talk);
    return {
      status,
      activity: this.#getActivity(status),
      audience: heard?.listener,
      audienceLanguage: heard?.into,
      isAvailable: this.means.getSettings().isAvailable,
      isActive: status !== "idle" && status !== "stopping" && status !== "error",
      turns: this.#drawTurns(talk, this.#canDiscardDraft()),
      discardingTurnId: this.#discardingTurnId,
      playback,
      hasMissedAnswer: session.listening.answers.isMissed,
      hasSpoken: this.#hasSpoken,
      stopReason: session.stopReason,
    };
  }
}
