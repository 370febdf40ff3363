import { orNothingAfter } from "#/platform/scheduling/clock";
import type { Watched } from "#/platform/Watched";
import type { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import type { ConversationLog } from "./ConversationLog";
import type { ConversationMeans } from "./ConversationMeans";
import type { HandsFreeSessionStatus, HandsFreeStopReason } from "./conversationState";
import { getLiveTranslateSpeechConfig } from "./handsFreeSettings";
import { AudioUpload } from "./hub/AudioUpload";
import { HubEvents } from "./hub/HubEvents";
import { HubLine } from "./hub/HubLine";
import type { HandsFreeStartSessionRequest, HandsFreeStateChangedPayload } from "./hub/protocol";
import { UnwrittenSpeech } from "./hub/UnwrittenSpeech";
import { NEXT_TEXT_MS, whenWrittenDown } from "./hub/whenWrittenDown";
import { Listening } from "./listening/Listening";
import type { HubSounds } from "./speaking/HubSounds";
import { Playback } from "./speaking/Playback";
import type { Replay } from "./speaking/Replay";
import { TurnVoice } from "./speaking/TurnVoice";
import { endingOf } from "./stopReasons";
import { Surroundings } from "./Surroundings";
import type { LanguageSides } from "./turns/languageSides";
import type { Transcript } from "./turns/Transcript";
import {
  createTurnId,
  dropDraft,
  type HandsFreeConversationTurn,
  type TalkSetting,
} from "./turns/turns";

interface SessionMeans extends ConversationMeans {
  /** They stay what they are to its end. */
  sides: LanguageSides;
  recognizerMode: HandsFreeRecognizerMode;
  transcript: Transcript;
  replay: Replay;
  sounds: HubSounds;
  log: ConversationLog;
  amplitude: Watched<number>;
  /** The last one may still get its last words over the line that all conversations share. */
  whenLineFree: Promise<void>;
  /** Over all conversations. */
  countAutoplayChange(): number;
  onChange(): void;
  onFailure(error?: unknown): void;
}

/** A step that hangs must not keep people or the next conversation waiting. */
const STEP_LIMIT_MS = 3000;
/** By then a new line has told what it heard again. */
const AGAIN_LIMIT_MS = 5000;
/** By then the hub has told what it made of somebody who was cut off. */
const FORMER_TEXT_LIMIT_MS = 2000;

/**
 * One conversation, from the press on the button to its last words. What somebody says goes this way: `Capture` hears
 * it, `Deafness` tells whether all of it was heard, `AudioUpload` brings it to the hub, `HubEvents` takes what the hub
 * makes of it, `Transcript` shows, checks and logs that, and `Playback` speaks it while `Listening` hears nobody.
 */
export class Session {
  readonly clientSessionId: string;
  readonly listening: Listening;
  readonly playback: Playback;
  /** "starting" also while the hub isn't there. */
  status: HandsFreeSessionStatus = "starting";
  stopReason?: HandsFreeStopReason;
  /** All is done, the last words too. */
  readonly whenOver: Promise<void>;
  #isAutoplayOn: boolean;
  #toldAutoplay = false;
  /** People may be heard by now. */
  #hasBegun = false;
  /** Somebody was cut off, and the hub would take what is said next for the rest of it. */
  #needsNewStream = false;
  #lastTextAt = -Infinity;
  /** The hub tells a sentence before it has ended. Some don't. */
  #tellsWords = false;
  #isEnding = false;
  /** Ended, but what was said before still counts. */
  #isAwaitingWords = false;
  #ending = Promise.resolve();
  #stopFollowing = () => {};
  #setOver = () => {};
  #logEnd = (_reason: HandsFreeStopReason) => {};
  readonly #line: HubLine;
  readonly #speech: UnwrittenSpeech;
  readonly #upload: AudioUpload;
  readonly #events: HubEvents;
  readonly #surroundings: Surroundings;

  constructor(private readonly means: SessionMeans) {
    const { clock, transcript, getSettings } = means;
    this.clientSessionId = `hf-${createTurnId(clock.now())}`;
    this.#isAutoplayOn = getSettings().autoplay;
    this.whenOver = new Promise((resolve) => {
      this.#setOver = resolve;
    });
    const onEnd = (reason: HandsFreeStopReason) => void this.end(reason);
    const shared = {
      ...means,
      onEnd,
      clientSessionId: this.clientSessionId,
      describeSetting: this.describeSetting,
      getSession: () => this.#line.getSession(),
      getIds: () => ({
        clientSessionId: this.clientSessionId,
        organizationId: getSettings().organizationId,
      }),
      getPauseMs: () =>
        getLiveTranslateSpeechConfig(getSettings().responseSpeed).segmentationSilenceTimeoutMs,
    };
    this.#speech = new UnwrittenSpeech({
      ...shared,
      onOverflow: () => this.listening.deafness.miss(),
    });
    this.#upload = new AudioUpload({ ...shared, speech: this.#speech });
    this.listening = new Listening({
      ...shared,
      onSound: (pcm, isSpeech) => {
        if (isSpeech) this.#events.goOn();
        this.#upload.add(pcm, isSpeech);
      },
      onCutOff: () => this.#cutOff(),
      onHole: () => {
        if (this.#speech.isAwaited()) this.#cutOff();
      },
      prepare: () => this.#renewStream(),
    });
    this.playback = new Playback({
      ...shared,
      listening: this.listening,
      voice: new TurnVoice(shared),
    });
    this.#line = new HubLine({
      ...shared,
      describeSession: () => this.#describe(),
      onUp: () => {
        this.#events.reset();
        void this.#openStream();
        this.#awaitDraft();
        // Changed while the hub was told the former setting.
        if (this.#isAutoplayOn !== this.#toldAutoplay) void this.changeAutoplay(this.#isAutoplayOn);
      },
      onDown: () => {
        this.#checkLostLine();
        this.#upload.close();
        this.playback.loseLine();
        if (this.isRunning()) this.#show("starting");
      },
      onLate: () => this.isRunning() && means.tellLostLine(),
      onGivenUp: onEnd,
    });
    this.#events = new HubEvents({
      ...shared,
      playback: this.playback,
      isListening: () => this.isListening() || this.#isEnding,
      isOver: () => this.#isEnding,
      onWords: () => {
        this.#tellsWords = true;
        this.#speech.noteWords();
        this.listening.noteWords();
      },
      onTurn: (name, { isNew, isWhole, isToBeSpoken }) => {
        this.#lastTextAt = clock.now();
        const isAwaited = isToBeSpoken && this.#isAutoplayOn;
        if (!isNew) return this.playback.correctTurn(name, isAwaited);
        this.#speech.endTurn(isWhole);
        if (this.isListening()) this.listening.noteWords();
        if (!this.#isEnding) this.playback.takeTurn(name, isAwaited);
      },
      onState: (change) => this.#follow(change),
    });
    this.#surroundings = new Surroundings({
      ...shared,
      getPlace: () => ({
        organizationId: getSettings().organizationId,
        hasLanguages: !!getSettings().sides,
      }),
    });
    transcript.begin();
  }

  /** From the press on the button until it is told to stop. */
  isRunning(): boolean {
    return !this.#isEnding;
  }

  /** What is said now reaches the hub. */
  isListening(): boolean {
    return this.isRunning() && this.status !== "starting" && this.listening.isHearing();
  }

  /** Whether what is being said can still be thrown away. */
  isHearing(streamId: string | number | undefined): boolean {
    return this.isListening() && streamId !== undefined && streamId === this.#events.streamId;
  }

  readonly describeSetting = (): Omit<TalkSetting, "now"> => {
    const { sides, recognizerMode, getSettings } = this.means;
    return {
      sides,
      recognizerMode,
      checksPhrases: getSettings().checksPhrases,
      autoplayExpected: this.#isAutoplayOn,
      clientSessionId: this.clientSessionId,
    };
  };

  /** Gives whether people are heard now. */
  async start(): Promise<boolean> {
    const { introduce, askForMicrophone, replay, whenLineFree, getSettings } = this.means;
    await introduce();
    if (!this.isRunning()) return false;
    this.#logStart();
    const isAllowed = await askForMicrophone();
    if (!this.isRunning()) return false;
    if (!isAllowed) {
      await this.end("permission_denied");
      return false;
    }
    // Nobody was kept from playing a bubble meanwhile.
    await replay.stop();
    if (!this.isRunning()) return false;
    this.#hasBegun = true;
    this.#surroundings.watch();
    // The app was put aside in this very moment.
    if (!this.isRunning()) return false;
    const follow = () => {
      if (this.isRunning() || this.#isAwaitingWords) this.#stopFollowing = this.#events.listen();
    };
    // Beside the microphone: what is said before the hub is ready waits for it.
    void this.#line.open(getSettings().organizationId, whenLineFree.then(follow));
    try {
      if (this.isRunning()) await this.listening.start();
    } catch (error) {
      await this.end("recording_start_error", error);
    }
    return this.isRunning();
  }

  /** Completes when the microphone is closed and the phone is silent. The last words come behind that. */
  end(reason: HandsFreeStopReason, error?: unknown): Promise<void> {
    if (!this.#isEnding) {
      this.#isEnding = true;
      this.#ending = this.#windUp(reason, error);
    }
    return this.#ending;
  }

  /** To be asked at every change of the settings. */
  checkSurroundings(): void {
    this.#surroundings.check();
  }

  /** Hears nobody while the action runs, which may speak this turn. The cue follows if it gives true. */
  interrupt(action: () => Promise<boolean>, turn?: HandsFreeConversationTurn): Promise<void> {
    return this.listening.hearNobodyWhile("interruption", async () => {
      await Promise.all([this.means.replay.stop(), this.playback.giveWay(turn)]);
      const wantsCue = await action();
      this.playback.goOn();
      return wantsCue;
    });
  }

  /** Throws away what is being said, to its end. */
  discardSpeech(): Promise<void> {
    this.means.transcript.change(dropDraft);
    this.#upload.forget();
    this.#cutOff();
    const discarding = this.interrupt(async () => true);
    // Nobody has to say that again.
    this.listening.deafness.settle();
    return discarding;
  }

  /** Gives null where the hub will be told with the next line. */
  async changeAutoplay(isOn: boolean): Promise<boolean | null> {
    const session = this.#line.getSession();
    if (!this.isRunning() || !session) {
      this.#isAutoplayOn = isOn;
      return null;
    }
    const clientSequence = this.means.countAutoplayChange();
    if (!isOn) void this.playback.cancel();
    const { clientSessionId } = this;
    const requestId = `${clientSessionId}-autoplay-${clientSequence}`;
    const request = { autoplayEnabled: isOn, clientSessionId, requestId, clientSequence };
    const isAccepted = await this.means.hub.setAutoplayEnabled(request, session).catch(() => false);
    if (!isAccepted) return false;
    this.#isAutoplayOn = isOn;
    this.#events.takeAutoplayRevision(clientSequence);
    return true;
  }

  /** The hub has got half a sentence. Whatever it makes of that isn't what somebody said. */
  #cutOff(): void {
    this.#needsNewStream = true;
    this.#events.breakOff();
    if (this.#speech.isAwaited()) this.listening.deafness.miss();
    this.#upload.forget();
    this.means.transcript.keepUnfinished(this.describeSetting());
  }

  /** A new line hears what the hub hasn't written down. Where nobody can tell what that is, it has to be said again. */
  #checkLostLine(): void {
    const { clock } = this.means;
    if (this.#speech.isInDoubt()) this.#loseSentence();
    // A hub that tells only whole sentences may have been about to finish another one of the same breath.
    else if (!this.#tellsWords && clock.now() < this.#lastTextAt + NEXT_TEXT_MS)
      this.listening.deafness.miss();
  }

  #loseSentence(): void {
    this.#upload.forget();
    this.listening.breakOff();
    this.means.transcript.keepUnfinished(this.describeSetting());
  }

  /** What stood there when the line was lost has to come again. */
  #awaitDraft(): void {
    const { clock, transcript } = this.means;
    const { draft } = transcript.talk;
    if (!draft) return;
    clock.after(AGAIN_LIMIT_MS, () => {
      const isStuck = transcript.talk.draft === draft && this.status !== "starting";
      if (!isStuck || !this.isRunning()) return;
      this.listening.breakOff();
      this.#cutOff();
      void this.#renewStream();
    });
  }

  async #renewStream(): Promise<void> {
    if (!this.#needsNewStream) return;
    this.#needsNewStream = false;
    await this.#step(this.#openStream());
    // Some speak too softly for the microphone alone to notice.
    this.means.clock.after(FORMER_TEXT_LIMIT_MS, () => this.#events.goOn());
  }

  async #openStream(): Promise<void> {
    const session = this.#line.getSession();
    const isOpen = session && (await this.#upload.open(session));
    if (isOpen === false) void this.end("audio_stream_failed");
    // Some hubs say so only with the first words.
    if (isOpen && this.status === "starting") this.#show("listening");
  }

  #follow({ state, reason, autoplayRevision }: HandsFreeStateChangedPayload): void {
    if (!state || !this.isRunning()) return;
    if (state === "stopped") return void this.end(reason || "backend_stopped");
    this.#events.takeAutoplayRevision(autoplayRevision);
    if (state === "finalizing" && this.#isAutoplayOn && this.isListening())
      this.playback.expectTurn();
    if (state === "listening" && reason !== "safe_to_play_window") this.playback.stopWaiting();
    this.#show(state);
    if (state === "error") void this.end(reason || "backend_error");
  }

  async #windUp(reason: HandsFreeStopReason, error?: unknown): Promise<void> {
    const { audio, replay, transcript, sounds, tellEnd } = this.means;
    this.#surroundings.leave();
    this.#isAwaitingWords = reason === "stop_pressed" && this.#hasBegun;
    if (!this.#isAwaitingWords) this.#stopFollowing();
    if (this.#hasBegun) {
      this.#show("stopping");
      await Promise.all([this.listening.close(), replay.stop(), this.playback.cancel()]);
      if (this.#isAwaitingWords) this.#upload.finish();
      else transcript.keepUnfinished(this.describeSetting());
      // Who goes on to something else sees that nobody listens any more.
      if (endingOf(reason) !== "leaving")
        await audio.playStopListeningCue("stop-bad").catch(() => undefined);
      await this.#step(audio.dispose());
      await this.#step(sounds.clear());
    }
    this.stopReason = reason;
    this.#show("idle");
    if (this.#hasBegun && endingOf(reason) === "unwanted") tellEnd(reason, error);
    void this.#finish(reason);
  }

  /** Nobody waits for it any more. */
  async #finish(reason: HandsFreeStopReason): Promise<void> {
    const { whenLineFree } = this.means;
    // A short conversation may be over before the one before it, and what was said in it is still to be sent.
    if (this.#isAwaitingWords) await whenLineFree.then(() => this.#takeLastWords());
    this.#stopFollowing();
    this.#upload.close();
    this.#logEnd(reason);
    await this.#step(this.#line.close());
    await whenLineFree;
    this.#setOver();
  }

  async #takeLastWords(): Promise<void> {
    const { transcript, onFailure } = this.means;
    await whenWrittenDown({
      ...this.means,
      isMissing: () => !!transcript.talk.draft || this.#speech.isAwaited(),
      getLastTextAt: () => this.#lastTextAt,
    });
    // Half a sentence may say the opposite, so nobody translates it unasked.
    if (transcript.keepUnfinished(this.describeSetting())) onFailure();
    else if (this.#speech.isAwaited()) this.listening.deafness.miss();
  }

  #logStart(): void {
    const { sides, log, getSettings } = this.means;
    const { autoplay, responseSpeed } = getSettings();
    this.#logEnd = log.start({
      sourceLanguage: sides.driver.speechCultureCode,
      targetLanguage: sides.responder.speechCultureCode,
      autoplayEnabled: autoplay,
      segmentationProfile: responseSpeed,
    });
  }

  #describe(): HandsFreeStartSessionRequest {
    const { getSettings, recognizerMode, sides } = this.means;
    const { responseSpeed, targetGender } = getSettings();
    this.#toldAutoplay = this.#isAutoplayOn;
    const both = [sides.driver, sides.responder];
    return {
      languageCodes: both.map(({ speechCultureCode }) => speechCultureCode),
      translationLanguageCodes: both.map(({ translationLanguageCode }) => translationLanguageCode),
      clientSessionId: this.clientSessionId,
      recognizerMode,
      preferredTargetVariant: targetGender,
      autoplayEnabled: this.#isAutoplayOn,
      clientAudioSynthesisEnabled: true,
      ...getLiveTranslateSpeechConfig(responseSpeed),
    };
  }

  #step(step: Promise<unknown>): Promise<unknown> {
    return orNothingAfter(this.means.clock, STEP_LIMIT_MS, step).catch(() => undefined);
  }

  #show(status: HandsFreeSessionStatus): void {
    this.status = status;
    this.means.onChange();
  }
}
