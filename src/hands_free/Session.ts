import { orNothingAfter } from "#/platform/scheduling/clock";
import { Deferred } from "#/platform/scheduling/Deferred";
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
import { whenTextsComplete } from "./hub/whenTextsComplete";
import { Listening } from "./listening/Listening";
import { Sentences } from "./listening/Sentences";
import type { HubSounds } from "./speaking/HubSounds";
import { Playback } from "./speaking/Playback";
import type { Replay } from "./speaking/Replay";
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
  /** The two languages, fixed for the whole conversation. */
  sides: LanguageSides;
  recognizerMode: HandsFreeRecognizerMode;
  transcript: Transcript;
  replay: Replay;
  sounds: HubSounds;
  log: ConversationLog;
  amplitude: Watched<number>;
  /** Completes when the previous conversation has its last texts. All share one connection. */
  whenLineFree: Promise<void>;
  /** Counts on over all conversations. */
  countAutoplayChange(): number;
  onChange(): void;
  onFailure(error?: unknown): void;
}

/** Limit for each step of the clean-up, so that the next conversation can start. */
const STEP_LIMIT_MS = 3000;

/**
 * One conversation, from the press on the button to its last text. A sentence goes this way:
 *
 * 1. `Capture` opens the microphone. `Listening` takes its sound, except while the phone speaks.
 * 2. `AudioUpload` sends the sound to the hub, over the connection that `HubLine` keeps.
 * 3. `HubEvents` takes the hub's texts. If one is only half a sentence, `Listening` asks the speaker to repeat it.
 * 4. `Transcript` shows, checks and logs the texts.
 * 5. `Playback` speaks the translation once the hub asks for it and no other sentence is being said.
 *
 * `Sentences` tells which speech still lacks its text.
 */
export class Session {
  readonly clientSessionId: string;
  readonly listening: Listening;
  readonly playback: Playback;
  /** "starting" also while the connection is lost. */
  status: HandsFreeSessionStatus = "starting";
  #isAutoplayOn: boolean;
  #toldAutoplay = false;
  /** The microphone may be open. */
  #hasBegun = false;
  #isEnding = false;
  /** Ended by the stop button: the last texts still count. */
  #isAwaitingTexts = false;
  #ending = Promise.resolve();
  #removeListeners = () => {};
  #logEnd = (_reason: HandsFreeStopReason) => {};
  readonly #over = new Deferred();
  readonly #sentences: Sentences;
  readonly #line: HubLine;
  readonly #upload: AudioUpload;
  readonly #events: HubEvents;
  readonly #surroundings: Surroundings;

  constructor(private readonly means: SessionMeans) {
    const { clock, transcript, getSettings } = means;
    this.clientSessionId = `hf-${createTurnId(clock.now())}`;
    this.#isAutoplayOn = getSettings().autoplay;
    this.#sentences = new Sentences(clock);
    const shared = {
      ...means,
      sentences: this.#sentences,
      clientSessionId: this.clientSessionId,
      describeSetting: this.describeSetting,
      onEnd: (reason: HandsFreeStopReason) => void this.end(reason),
    };
    this.#line = new HubLine({
      ...shared,
      describeSession: () => this.#describeSession(),
      onUp: () => this.#useLine(),
      onDown: () => this.#loseLine(),
      // `AudioUpload` is full, so the microphone is muted.
      onLate: () => this.listening.muteUntil(this.#line.whenUp()),
    });
    const line = this.#line;
    this.#upload = new AudioUpload({
      ...shared,
      line,
      // Some hubs report "listening" only with the first words.
      onOpen: () => {
        if (this.status === "starting") this.#show("listening");
      },
    });
    this.listening = new Listening({
      ...shared,
      upload: this.#upload,
      pingHub: () => this.#tellAutoplay(this.#isAutoplayOn).then(() => line.whenUp()),
    });
    const { listening } = this;
    this.playback = new Playback({ ...shared, line, listening });
    this.#events = new HubEvents({
      ...shared,
      listening,
      playback: this.playback,
      onState: (change) => this.#followState(change),
    });
    this.#surroundings = new Surroundings(shared);
    transcript.begin();
  }

  /** From the press on the button until `end`. */
  isRunning(): boolean {
    return !this.#isEnding;
  }

  /** The hub hears what is said now. */
  isListening(): boolean {
    return this.isRunning() && this.status !== "starting" && this.listening.isHearing();
  }

  /** Completes after the last texts and the clean-up. */
  whenOver(): Promise<void> {
    return this.#over.promise;
  }

  /** Whether the sentence from this stream can still be discarded. */
  canDiscard(streamId: string | number | undefined): boolean {
    return this.isListening() && streamId !== undefined && streamId === this.#events.streamId;
  }

  readonly describeSetting = (): TalkSetting => {
    const { clock, sides, recognizerMode, getSettings } = this.means;
    return {
      now: clock.now(),
      sides,
      recognizerMode,
      checksPhrases: getSettings().checksPhrases,
      autoplayExpected: this.#isAutoplayOn,
      clientSessionId: this.clientSessionId,
    };
  };

  /** Gives whether the microphone is open. */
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
    // The user may have started a replay meanwhile.
    await replay.stop();
    if (!this.isRunning()) return false;
    this.#hasBegun = true;
    this.#surroundings.watch();
    // `watch` ends the conversation if the app is in the background.
    if (!this.isRunning()) return false;
    const listenToHub = () => {
      if (this.isRunning() || this.#isAwaitingTexts) this.#removeListeners = this.#events.listen();
    };
    // Connects while the microphone opens. The first words wait in `AudioUpload`.
    void this.#line.open(getSettings().organizationId, whenLineFree.then(listenToHub));
    try {
      if (this.isRunning()) await this.listening.start();
    } catch (error) {
      await this.end("recording_start_error", error);
    }
    return this.isRunning();
  }

  /** Completes when the microphone is closed and the phone is silent. The last texts may come later. */
  end(reason: HandsFreeStopReason, error?: unknown): Promise<void> {
    if (!this.#isEnding) {
      this.#isEnding = true;
      this.#ending = this.#shutDown(reason, error);
    }
    return this.#ending;
  }

  /** Mutes the microphone for a replay, perhaps of this bubble. If the action gives true, a cue follows. */
  interrupt(action: () => Promise<boolean>, turn?: HandsFreeConversationTurn): Promise<void> {
    return this.listening.muteWhile(async () => {
      await Promise.all([this.means.replay.stop(), this.playback.pauseFor(turn)]);
      const wantsCue = await action();
      this.playback.resume();
      return wantsCue;
    });
  }

  /** Drops the sentence in progress. */
  discardSpeech(): Promise<void> {
    this.means.transcript.change(dropDraft);
    return this.listening.discardSpeech();
  }

  /** Gives null if there is no connection. The hub then gets the setting with the next one. */
  async changeAutoplay(isOn: boolean): Promise<boolean | null> {
    if (!this.isRunning() || !this.#line.getSession()) {
      this.#isAutoplayOn = isOn;
      return null;
    }
    if (!isOn) void this.playback.cancel();
    if (!(await this.#tellAutoplay(isOn))) return false;
    this.#isAutoplayOn = isOn;
    return true;
  }

  async #tellAutoplay(isOn: boolean): Promise<boolean> {
    const session = this.#line.getSession();
    if (!session) return false;
    const { clientSessionId } = this;
    const clientSequence = this.means.countAutoplayChange();
    const requestId = `${clientSessionId}-autoplay-${clientSequence}`;
    const request = { autoplayEnabled: isOn, clientSessionId, requestId, clientSequence };
    const isAccepted = await this.means.hub.setAutoplayEnabled(request, session).catch(() => false);
    if (isAccepted) this.#events.takeAutoplayRevision(clientSequence);
    return isAccepted;
  }

  #useLine(): void {
    this.#events.reset();
    this.#sentences.beginSession();
    void this.#upload.open();
    // The user changed it while the hub's session started.
    if (this.#isAutoplayOn !== this.#toldAutoplay) void this.changeAutoplay(this.#isAutoplayOn);
  }

  /** The hub's next session won't know the sentence in progress, which has to be repeated. */
  #loseLine(): void {
    this.#upload.close();
    if (this.#sentences.textlessMs > 0) this.listening.muteUntil(this.#line.whenUp());
    this.playback.loseLine();
    if (this.isRunning()) this.#show("starting");
  }

  #followState({ state, reason, autoplayRevision }: HandsFreeStateChangedPayload): void {
    if (!state || !this.isRunning()) return;
    if (state === "stopped") return void this.end(reason || "backend_stopped");
    this.#events.takeAutoplayRevision(autoplayRevision);
    if (state === "listening" && reason !== "safe_to_play_window") this.playback.stopWaiting();
    this.#show(state);
    if (state === "error") void this.end(reason || "backend_error");
  }

  async #shutDown(reason: HandsFreeStopReason, error?: unknown): Promise<void> {
    const { audio, replay, transcript, sounds, tellEnd } = this.means;
    this.#surroundings.leave();
    this.#isAwaitingTexts = reason === "stop_pressed" && this.#hasBegun;
    if (!this.#isAwaitingTexts) this.#removeListeners();
    if (this.#hasBegun) {
      this.#show("stopping");
      await Promise.all([this.listening.close(), replay.stop(), this.playback.close()]);
      if (this.#isAwaitingTexts) this.#upload.finish();
      else transcript.breakOff(this.describeSetting());
      // On another screen the cue would only disturb.
      if (endingOf(reason) !== "leaving")
        await audio.playStopListeningCue("stop-bad").catch(() => undefined);
      await this.#step(audio.dispose());
      await this.#step(sounds.clear());
    }
    this.#show("idle");
    if (this.#hasBegun && endingOf(reason) === "unwanted") tellEnd(reason, error);
    void this.#finish(reason);
  }

  /** Takes the last texts and closes the connection, in the background. */
  async #finish(reason: HandsFreeStopReason): Promise<void> {
    const { whenLineFree } = this.means;
    // A short conversation may end while the previous one still has the connection. Its sound is sent afterwards.
    if (this.#isAwaitingTexts) await whenLineFree.then(() => this.#takeLastTexts());
    this.#removeListeners();
    this.#upload.close();
    this.#logEnd(reason);
    await this.#step(this.#line.close());
    await whenLineFree;
    this.#over.resolve();
  }

  async #takeLastTexts(): Promise<void> {
    await whenTextsComplete({ ...this.means, sentences: this.#sentences });
    const isBrokenOff = this.means.transcript.breakOff(this.describeSetting());
    if (isBrokenOff || this.#sentences.isTextMissing()) this.listening.askToRepeat(true);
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

  #describeSession(): HandsFreeStartSessionRequest {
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
