import { Watched } from "#/platform/Watched";
import type { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import { createLatestOnly } from "#/state/latestOnly";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { ConversationLog } from "./ConversationLog";
import type { ConversationMeans } from "./ConversationMeans";
import type {
  ConversationActivity,
  ConversationControls,
  ConversationState,
  HandsFreeStopReason,
} from "./conversationState";
import { DEFAULT_HANDS_FREE_RECOGNIZER_MODE } from "./handsFreeSettings";
import { Session } from "./Session";
import { ShownState } from "./ShownState";
import { HubSounds } from "./speaking/HubSounds";
import { Replay } from "./speaking/Replay";
import { MissingVoice } from "./speaking/TurnVoice";
import { createTurnsView } from "./turns/shownTurns";
import { Transcript } from "./turns/Transcript";
import {
  discardTurn,
  findTurn,
  type HandsFreeConversationTurn,
  handsFreeTurnMatchesBackendTurnId,
  markTurnPlaybackStarted,
} from "./turns/turns";

/**
 * The hands-free conversations of one screen, with their bubbles, typed texts and replays. `Session` describes the way of
 * a spoken sentence.
 */
export class Conversation implements ConversationControls {
  readonly state: ShownState<ConversationState>;
  readonly amplitude = new Watched(0);
  #recognizerMode: HandsFreeRecognizerMode = DEFAULT_HANDS_FREE_RECOGNIZER_MODE;
  #discardingTurnId?: string;
  #hasSpoken = false;
  #hasToldMissingVoice = false;
  #autoplayChanges = 0;
  #close = () => {};
  /** A typed text is spoken only if nothing newer was typed or pressed meanwhile. */
  readonly #submissions = createLatestOnly();
  readonly #drawTurns = createTurnsView();
  readonly #log: ConversationLog;
  readonly #sounds: HubSounds;
  readonly #replay: Replay;
  /** The bubbles of this screen. A closed screen's late texts go into its own transcript. */
  #transcript: Transcript;
  /** The last conversation of this screen, which may have ended. */
  #session?: Session;
  /** The last conversation of any screen, whose last texts may still be awaited. */
  #last?: Session;

  constructor(private readonly means: ConversationMeans) {
    this.state = new ShownState(() => this.#describe(), means.clock);
    this.#log = new ConversationLog(means.logEvent, means.clock.now);
    this.#sounds = new HubSounds(means);
    this.#transcript = this.#createTranscript();
    this.#replay = new Replay({
      ...means,
      sounds: this.#sounds,
      getIds: () => ({
        clientSessionId: this.#session?.clientSessionId ?? "",
        organizationId: means.getSettings().organizationId,
      }),
      onChange: this.#onChange,
      onFailure: this.#tellFailure,
    });
  }

  open({ recognizerMode }: { recognizerMode: HandsFreeRecognizerMode }): () => void {
    this.#close();
    this.#recognizerMode = recognizerMode;
    this.#hasSpoken = false;
    this.#hasToldMissingVoice = false;
    const stops = [
      this.means.answerAutoplayChange(async (isOn) => this.#running?.changeAutoplay(isOn) ?? null),
      this.means.watchSettings(() => this.state.change()),
    ];
    const close = () => {
      if (this.#close !== close) return;
      this.#close = () => {};
      stops.forEach((stop) => stop());
      void this.leave("screen_blur");
      this.#session = undefined;
      this.#transcript = this.#createTranscript();
      this.state.change();
    };
    this.#close = close;
    this.state.change();
    return close;
  }

  async start(): Promise<boolean> {
    const { sides, isAvailable } = this.means.getSettings();
    if (this.#running || !sides || !isAvailable) return false;
    const before = this.#last;
    const session = new Session({
      ...this.means,
      sides,
      recognizerMode: this.#recognizerMode,
      transcript: this.#transcript,
      replay: this.#replay,
      sounds: this.#sounds,
      log: this.#log,
      amplitude: this.amplitude,
      countAutoplayChange: () => (this.#autoplayChanges += 1),
      whenLineFree: before?.whenOver() ?? Promise.resolve(),
      onChange: this.#onChange,
      onFailure: this.#tellFailure,
    });
    this.#session = this.#last = session;
    this.state.change();
    // Both use the microphone and have to release it first.
    await Promise.all([before?.end("stop_pressed"), this.#replay.stop()]);
    return session.isRunning() && session.start();
  }

  stop(): Promise<void> {
    return this.leave("stop_pressed");
  }

  finish(): void {
    void this.leave("done_pressed");
  }

  async leave(reason: HandsFreeStopReason): Promise<void> {
    this.#submissions.cancel();
    await (this.#session?.end(reason) ?? Promise.resolve());
    await this.#replay.stop();
  }

  submitText(text: string, role: LiveTranslateRole): Promise<void> {
    const { sides, checksPhrases } = this.means.getSettings();
    if (!sides) return Promise.resolve();
    const setting = {
      now: this.means.clock.now(),
      sides,
      checksPhrases,
      recognizerMode: this.#recognizerMode,
      autoplayExpected: false,
      clientSessionId: this.#session?.clientSessionId ?? "",
    };
    return this.#speakOnceTranslated(this.#transcript.submit(text, role, setting));
  }

  retryTranslation(turnId: string): Promise<void> {
    return this.#speakOnceTranslated(this.#transcript.translate(turnId));
  }

  async replay(turnId: string): Promise<void> {
    const isLatest = this.#submissions.begin();
    // After the stop button, the last conversation may still hold the loudspeaker.
    await this.#whenSilent();
    const turn = findTurn(this.#transcript.talk, turnId);
    if (!turn || this.#discardingTurnId || !isLatest()) return;
    const playback = this.#running?.playback;
    if (this.#replay.current?.turnId === turnId) await this.#replay.stop();
    else if (playback && handsFreeTurnMatchesBackendTurnId(turn, playback.turnName)) {
      // Otherwise the next turn could join this bubble, which would be spoken with it.
      this.#transcript.change((talk) => markTurnPlaybackStarted(talk, turn.id));
      await playback.discard(turn);
    } else {
      // After a press, the notice about a missing voice is shown each time.
      this.#hasToldMissingVoice = false;
      await this.#speak(turn);
    }
  }

  async discard(turnId: string): Promise<void> {
    if (this.#discardingTurnId) return;
    const shown = this.state.get().turns.find(({ id }) => id === turnId);
    this.#showDiscarding(turnId);
    if (shown?.bubbleState !== "preview")
      await this.#discardTurn(findTurn(this.#transcript.talk, turnId));
    else if (this.#canDiscardDraft()) await this.#session?.discardSpeech();
    this.#showDiscarding(undefined);
  }

  /** The conversation that runs or starts. */
  get #running(): Session | undefined {
    return this.#session?.isRunning() ? this.#session : undefined;
  }

  /** Completes when the last conversation has released microphone and loudspeaker. */
  async #whenSilent(): Promise<void> {
    if (!this.#running) await this.#last?.end("stop_pressed");
  }

  async #discardTurn(turn: HandsFreeConversationTurn | undefined): Promise<void> {
    if (!turn) return;
    this.#transcript.change((talk) => discardTurn(talk, turn.id));
    if (this.#replay.current?.turnId === turn.id) await this.#replay.stop();
    await this.#running?.playback.discard(turn);
  }

  async #speakOnceTranslated(
    translating: Promise<HandsFreeConversationTurn | undefined>,
  ): Promise<void> {
    const isLatest = this.#submissions.begin();
    const turn = await translating;
    // Doesn't interrupt a sentence that has begun meanwhile.
    await this.#whenSilent();
    while (this.#isBusy()) await this.#whenChanged();
    if (turn && isLatest() && this.means.getSettings().autoplay) await this.#speak(turn);
  }

  /** A sentence is being said or spoken, or the conversation is starting. */
  #isBusy(): boolean {
    const session = this.#running;
    if (!session) return false;
    const isReady = session.status !== "starting" && session.listening.isHearing();
    return !isReady || !!this.#transcript.talk.draft || session.playback.phase !== "idle";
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
      // The bubble may have been discarded meanwhile.
      const current = findTurn(this.#transcript.talk, turn.id);
      return !!current && this.#replay.play(current);
    };
    await (this.#running ? this.#running.interrupt(play, turn) : play());
  }

  #canDiscardDraft(): boolean {
    return !!this.#session?.canDiscard(this.#transcript.talk.draft?.recognitionStreamId);
  }

  #showDiscarding(turnId: string | undefined): void {
    this.#discardingTurnId = turnId;
    this.state.change();
  }

  #createTranscript(): Transcript {
    return new Transcript({ ...this.means, log: this.#log, onChange: this.#onChange });
  }

  readonly #onChange = (): void => {
    this.#hasSpoken ||=
      this.#session?.playback.phase === "playing" ||
      this.#replay.current?.status === "playingAudio";
    this.state.change();
  };

  readonly #tellFailure = (error?: unknown): void => {
    if (!(error instanceof MissingVoice)) return this.means.tellSilentTranslation();
    if (!this.#hasToldMissingVoice) this.means.tellMissingVoice();
    this.#hasToldMissingVoice = true;
  };

  #getActivity(): ConversationActivity {
    const session = this.#session;
    const phase = session?.playback.phase;
    if (session?.status === "stopping" || session?.status === "error") return "stopping";
    if (this.#replay.current?.status === "playingAudio" || phase === "playing") return "speaking";
    if (!session || session.status === "idle") return "off";
    if (session.isListening()) return "listening";
    return session.status === "starting" || session.status === "listening"
      ? "starting"
      : "thinking";
  }

  #describe(): ConversationState {
    const session = this.#session;
    const { talk } = this.#transcript;
    const playback = this.#replay.current ?? session?.playback.describe();
    return {
      activity: this.#getActivity(),
      isAvailable: this.means.getSettings().isAvailable,
      isActive: !!this.#running,
      turns: this.#drawTurns(talk, this.#canDiscardDraft()),
      discardingTurnId: this.#discardingTurnId,
      playback,
      hasMissedAnswer: !!session?.listening.isAskingToRepeat,
      hasSpoken: this.#hasSpoken,
    };
  }
}
