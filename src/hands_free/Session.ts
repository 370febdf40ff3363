import { getLiveTranslateSpeechConfig } from "./handsFreeSettings";
import { orNothingAfter } from "#/platform/scheduling/clock";
import { createLatestOnly } from "#/state/latestOnly";
import { ConversationLog } from "./ConversationLog";
import type { ConversationMeans } from "./ConversationMeans";
import type { HandsFreeSessionStatus, HandsFreeStopReason } from "./conversationState";
import { HubEvents } from "./hub/HubEvents";
import type { HubSounds } from "./speaking/HubSounds";
import { Listening } from "./listening/Listening";
import { Playback } from "./speaking/Playback";
import type { HandsFreeStartSessionRequest, HandsFreeStateChangedPayload } from "./hub/protocol";
import type { Replay } from "./speaking/Replay";
import { endingOf } from "./stopReasons";
import { Surroundings } from "./Surroundings";
import type { Transcript } from "./turns/Transcript";
import { createTurnId, dropDraft, type TalkSetting } from "./turns/turns";
import type { Id } from "#/services/records";

interface SessionMeans extends ConversationMeans {
  getIds(): ConversationIds;
  transcript: Transcript;
  replay: Replay;
  sounds: HubSounds;
  log: ConversationLog;
  describeSetting(): Omit<TalkSetting, "now"> | undefined;
  onChange(): void;
}

interface ConversationIds {
  /** New for each conversation, and the same after a lost line. */
  clientSessionId: string;
  organizationId?: Id;
}

/** In all others the hub writes down, translates or speaks a sentence, and hears nothing meanwhile. */
const hearingStates: string[] = ["starting", "listening", "recognizing"];
/** One that doesn't say that it listens again is spoken to all the same. */
const BUSY_LIMIT_MS = 10_000;
/** The hub's last words on what was being said. Where somebody has just spoken, they may only be late. */
const FINAL_RESULT_LIMIT_MS = 1800;
const LATE_RESULT_LIMIT_MS = 5000;

/** One conversation after the other, each from the press on the button to the end of its clean-up. */
export class Session {
  readonly listening: Listening;
  readonly playback: Playback;
  status: HandsFreeSessionStatus = "idle";
  stopReason?: HandsFreeStopReason;
  clientSessionId = "";
  isAutoplayOn = false;
  /** The first connection: what is said meanwhile will be heard soon. */
  isFresh = true;
  #isStarting = false;
  #isAwaitingWords = false;
  #toldAutoplay = false;
  #autoplaySequence = 0;
  #hubBusyUntil = 0;
  #ending?: Promise<void>;
  #onFinalResult = () => {};
  readonly #starts = createLatestOnly();
  readonly #events: HubEvents;
  readonly #surroundings: Surroundings;

  constructor(private readonly means: SessionMeans) {
    const onEnd = (reason: HandsFreeStopReason) => void this.end(reason);
    const getSpeech = () => getLiveTranslateSpeechConfig(means.getSettings().responseSpeed);
    this.listening = new Listening({
      ...means,
      getEndingSilenceMs: () => getSpeech().segmentationSilenceTimeoutMs,
      endsAtEachPause: () => getSpeech().segmentationStrategy === "default",
      describeSession: () => this.#describe(),
      isHubBusy: () => means.clock.now() < this.#hubBusyUntil,
      onLineUp: () => {
        this.#events.reset();
        // Changed while the hub was told the former setting.
        if (this.isAutoplayOn !== this.#toldAutoplay) void this.#changeAutoplay(this.isAutoplayOn);
      },
      onLineDown: () => {
        this.isFresh = false;
        void this.playback.loseLine();
        if (this.isRunning()) this.#follow({ state: "starting" });
      },
      onInterrupted: (whenBack) => void this.#breakOffSpeech(whenBack),
      onEnd,
    });
    this.playback = new Playback({
      ...means,
      gate: this.listening.gate,
      getSession: () => this.listening.getSession(),
      onFailure: means.tellSilentTranslation,
      onStuck: onEnd,
    });
    this.#events = new HubEvents({
      ...means,
      playback: this.playback,
      isListening: () => this.isListening() || this.#isAwaitingWords,
      isInterrupted: () => this.listening.gate.isInterrupted(),
      isTakingTurns: () => this.isRunning() || this.#isAwaitingWords,
      whyNotPlay: () => {
        if (means.replay.current) return "manual_playback_superseded";
        return this.isRunning() ? undefined : "client_playback_cancelled";
      },
      onWords: () => this.listening.noteWords(),
      onTurn: (backendTurnId, hasTranslation) => {
        const isToBeSpoken = hasTranslation && this.isAutoplayOn;
        this.listening.endTurn(isToBeSpoken);
        if (this.isRunning()) this.playback.takeTurn(backendTurnId, isToBeSpoken);
        this.#onFinalResult();
      },
      onState: (change) => this.#follow(change),
    });
    this.#surroundings = new Surroundings({
      ...means,
      getPlace: () => {
        const { organizationId, sides } = means.getSettings();
        return { organizationId, hasLanguages: !!sides };
      },
      onEnd,
    });
  }

  /** From the first sign of life until it is told to stop. */
  isRunning(): boolean {
    return this.status !== "idle" && this.status !== "stopping" && this.status !== "error";
  }

  isStarting(): boolean {
    return this.#isStarting;
  }

  /** When nothing of a former conversation is left to be done. */
  async whenEnded(): Promise<void> {
    await this.#ending;
  }

  /** What is said now reaches the hub. */
  isListening(): boolean {
    return this.isRunning() && this.status !== "starting" && this.listening.isHearing();
  }

  /** Whether what is being said can still be thrown away. */
  isHearing(streamId: string | number | undefined): boolean {
    return this.isListening() && streamId !== undefined && streamId === this.#events.streamId;
  }

  /** Follows the hub and the settings until the given function is called. */
  follow(): () => void {
    const stops = [
      this.#events.listen(),
      this.means.answerAutoplayChange((isOn) => this.#changeAutoplay(isOn)),
      this.means.watchSettings(() => {
        this.#surroundings.check();
        this.means.onChange();
      }),
    ];
    return () => stops.forEach((stop) => stop());
  }

  async start(): Promise<boolean> {
    if (this.#isStarting || (this.status !== "idle" && !this.#ending)) return false;
    const { getSettings, introduce, askForMicrophone } = this.means;
    const isLatest = this.#starts.begin();
    this.#isStarting = true;
    this.stopReason = undefined;
    this.means.onChange();
    try {
      await this.#ending;
      if (isLatest()) await this.silence();
      if (!isLatest() || !getSettings().isAvailable) return false;
      await introduce();
      if (!isLatest()) return false;
      this.#logStart();
      const isAllowed = await askForMicrophone();
      if (!isLatest()) return false;
      if (!isAllowed) this.means.log.end((this.stopReason = "permission_denied"));
      // Nobody was kept from playing a bubble meanwhile.
      await this.silence();
      return isAllowed && isLatest() && (await this.#begin(isLatest));
    } finally {
      if (isLatest()) this.#cancelStart();
    }
  }

  /** One end at a time, which everybody waits for. */
  end(reason: HandsFreeStopReason, error?: unknown): Promise<void> {
    if (this.#ending || this.status === "idle") return this.#ending ?? Promise.resolve();
    this.#cancelStart();
    this.#show("stopping");
    this.#surroundings.leave();
    this.#ending = this.#windUp(reason)
      .catch(() => undefined)
      .then(() => {
        this.means.log.end(reason);
        this.stopReason = reason;
        this.#ending = undefined;
        this.#show("idle");
        if (endingOf(reason) === "unwanted") this.means.tellEnd(reason, error);
      });
    return this.#ending;
  }

  /** Ends whatever is under way, or only what is being spoken. */
  async leave(reason: HandsFreeStopReason): Promise<void> {
    this.#cancelStart();
    if (this.status !== "idle") return this.end(reason);
    this.means.log.end(reason);
    await this.silence();
  }

  /** Throws away what is being said and hears nobody while the action runs. The cue follows if it gives true. */
  interrupt(action: () => Promise<boolean>): Promise<void> {
    this.#events.discardStream();
    this.means.transcript.change(dropDraft);
    return this.listening.pause(async () => {
      await this.silence("manual_playback_superseded");
      return action();
    });
  }

  /** Throws away what is being said, to its end. */
  discardSpeech(): Promise<void> {
    const discarding = this.interrupt(async () => {
      await this.listening.whenQuiet();
      return true;
    });
    // Nobody has to say that again.
    this.listening.answers.forget();
    return discarding;
  }

  /** A sentence with a hole isn't what was said. The cue tells when everybody is heard again. */
  async #breakOffSpeech(whenBack: Promise<void>): Promise<void> {
    if (!this.isRunning() || !this.listening.isHearing()) return;
    this.#events.discardStream();
    this.means.transcript.keepUnfinished();
    await this.listening.pause(async () => {
      await whenBack;
      await this.listening.whenQuiet();
      return true;
    });
  }

  async silence(reason?: string): Promise<void> {
    await Promise.all([this.means.replay.stop(), this.playback.cancel(reason)]);
  }

  #logStart(): void {
    const { sides, autoplay, responseSpeed } = this.means.getSettings();
    if (!sides) return;
    this.means.log.start({
      sourceLanguage: sides.driver.speechCultureCode,
      targetLanguage: sides.responder.speechCultureCode,
      autoplayEnabled: autoplay,
      segmentationProfile: responseSpeed,
    });
  }

  async #begin(isLatest: () => boolean): Promise<boolean> {
    const { getSettings, transcript, clock } = this.means;
    const { organizationId, sides, autoplay } = getSettings();
    if (!sides) return false;
    this.clientSessionId = `hf-${createTurnId(clock.now())}`;
    this.isAutoplayOn = autoplay;
    this.isFresh = true;
    transcript.begin();
    this.playback.forgetCancelledTurns();
    this.#show("starting");
    this.#surroundings.watch();
    // The app was put aside in this very moment.
    if (!isLatest()) return false;
    try {
      await this.listening.start(organizationId);
    } catch (error) {
      if (isLatest()) await this.end("recording_start_error", error);
      return false;
    }
    return isLatest();
  }

  async #windUp(reason: HandsFreeStopReason): Promise<void> {
    const { audio, replay, transcript, sounds } = this.means;
    const playCue = () => audio.playStopListeningCue("stop-bad").catch(() => undefined);
    const { phase } = this.playback;
    const isSpeaking = (phase !== "idle" && phase !== "finalizing") || !!replay.current;
    if (reason === "stop_pressed" && !isSpeaking) await this.#finishSpeech(playCue);
    else {
      transcript.keepUnfinished();
      await Promise.all([this.listening.closeMicrophone(), this.silence()]);
      // Who goes on to something else sees that nobody listens any more.
      if (endingOf(reason) !== "leaving") await playCue();
    }
    await this.listening.end();
    await sounds.clear();
  }

  /** What was said before the press still counts: the hub gets a moment for its last words. */
  async #finishSpeech(playCue: () => Promise<void>): Promise<void> {
    const { transcript, clock, tellSilentTranslation } = this.means;
    this.#isAwaitingWords = true;
    await this.listening.closeMicrophone();
    void this.playback.cancel();
    const cue = playCue();
    const isSpeech = await this.listening.sendRest();
    const { answers } = this.listening;
    if (isSpeech || transcript.talk.draft || answers.isAwaited) {
      let missing = Math.max(1, this.listening.countSentences());
      const isLate = missing > 1 || answers.isAwaited;
      const words = new Promise<true>((resolve) => {
        this.#onFinalResult = () => {
          missing -= 1;
          if (missing <= 0) resolve(true);
        };
      });
      let isFinished = await orNothingAfter(clock, FINAL_RESULT_LIMIT_MS, words);
      const isExpected = isLate || transcript.talk.draft || this.listening.hasJustHeardSpeech();
      if (!isFinished && isExpected && !this.listening.hasMissedSpeech())
        isFinished = await orNothingAfter(
          clock,
          LATE_RESULT_LIMIT_MS - FINAL_RESULT_LIMIT_MS,
          words,
        );
      if (!isFinished && isLate) answers.miss();
    }
    this.#isAwaitingWords = false;
    // Half a sentence may say the opposite, so nobody translates it unasked.
    const unfinished = transcript.keepUnfinished();
    if (unfinished || (isSpeech && this.listening.hasMissedSpeech())) tellSilentTranslation();
    await cue;
  }

  #follow({ state, reason, autoplayRevision }: HandsFreeStateChangedPayload): void {
    if (!state) return;
    this.#hubBusyUntil = hearingStates.includes(state) ? 0 : this.means.clock.now() + BUSY_LIMIT_MS;
    if (!this.isRunning()) return;
    if (state === "stopped") return void this.end(reason || "backend_stopped");
    this.#events.takeAutoplayRevision(autoplayRevision);
    if (state === "finalizing" && this.isAutoplayOn && this.isListening())
      this.playback.expectTurn();
    if (state === "listening" && reason !== "safe_to_play_window") void this.playback.stopWaiting();
    this.#show(state);
    if (state === "error") void this.end(reason || "backend_error");
  }

  /** Gives null where the next session begins with it anyway. */
  async #changeAutoplay(isOn: boolean): Promise<boolean | null> {
    const session = this.listening.getSession();
    if (!this.isRunning() || !session) {
      this.isAutoplayOn = isOn;
      return null;
    }
    this.#autoplaySequence += 1;
    const clientSequence = this.#autoplaySequence;
    if (!isOn) await this.playback.cancel();
    const { clientSessionId } = this;
    const requestId = `${clientSessionId}-autoplay-${clientSequence}`;
    const request = { autoplayEnabled: isOn, clientSessionId, requestId, clientSequence };
    const isAccepted = await this.means.hub.setAutoplayEnabled(request, session).catch(() => false);
    if (!isAccepted) return false;
    this.isAutoplayOn = isOn;
    this.#events.takeAutoplayRevision(clientSequence);
    return true;
  }

  #describe(): HandsFreeStartSessionRequest {
    const { getSettings, describeSetting } = this.means;
    const { responseSpeed, targetGender } = getSettings();
    this.#toldAutoplay = this.isAutoplayOn;
    const setting = describeSetting();
    const sides = setting ? [setting.sides.driver, setting.sides.responder] : [];
    return {
      languageCodes: sides.map(({ speechCultureCode }) => speechCultureCode),
      translationLanguageCodes: sides.map(({ translationLanguageCode }) => translationLanguageCode),
      clientSessionId: this.clientSessionId,
      recognizerMode: setting?.recognizerMode ?? "conversation_transcriber",
      preferredTargetVariant: targetGender,
      autoplayEnabled: this.isAutoplayOn,
      clientAudioSynthesisEnabled: true,
      ...getLiveTranslateSpeechConfig(responseSpeed),
    };
  }

  #cancelStart(): void {
    this.#starts.cancel();
    if (!this.#isStarting) return;
    this.#isStarting = false;
    this.means.onChange();
  }

  #show(status: HandsFreeSessionStatus): void {
    this.status = status;
    this.means.onChange();
  }
}
