import { createAudioOwnership } from "#/platform/audioSession/audioSession";
import type {
  CaptureListener,
  ConversationAudio,
  OverhearingListener,
} from "#/platform/conversationAudio/types";
import { BYTES_PER_MS } from "#/platform/pcm/samples";
import type { Clock } from "#/platform/scheduling/clock";
import { cancellation } from "#/platform/speechStream/cancellation";
import { language } from "#/testing/language";
import type { Language } from "#/services/records";
import type { SessionLogTranslation } from "#/session_log/logTranslationToSession";
import type { HubConnection } from "#/services/hubs/hubConnection";
import { ScriptedHubConnection } from "#/testing/ScriptedHubConnection";
import { Conversation } from "./Conversation";
import type { ConversationSettings } from "./ConversationMeans";
import { HandsFreeAudioAdapter } from "./listening/HandsFreeAudioAdapter";
import { HandsFreeHubConnectionController } from "./hub/HandsFreeHub";
import { describeSide } from "./turns/languageSides";
import type { HandsFreeRecognitionPayload, HandsFreeTurnFinalizedPayload } from "./hub/protocol";

const CUE_MS = 180;
const SPEECH_MS = 1000;
/** So long the microphone still hears the phone, loud enough to hide people for the first part of it. */
const ECHO_MS = 250;
const LOUD_ECHO_MS = 80;

const speaking = (cultureCode: string): Language =>
  language(cultureCode, {
    machineTranslationLanguageCode: cultureCode.slice(0, 2),
    dialects: [
      {
        cultureCode,
        isDefault: true,
        hasTranscriptionSupport: true,
        hasMachineVoiceSupport: true,
      },
    ],
  });

interface ScriptedRoom {
  connect(): HubConnection;
  audio: Pick<
    ConstructorParameters<typeof HandsFreeAudioAdapter>[0],
    "device" | "speak" | "cancelSpeech"
  >;
}

/** A whole conversation without screen, device and backend: a test speaks, plays the hub and lets time pass. */
export class ScriptedConversation implements ConversationAudio {
  readonly conversation: Conversation;
  /** The newest connection. */
  hub = new ScriptedHubConnection();
  connections = 0;
  settings: ConversationSettings = {
    sides: {
      driver: describeSide(speaking("en-US")),
      responder: describeSide(speaking("sv-SE")),
    },
    organizationId: 1,
    isAvailable: true,
    autoplay: true,
    responseSpeed: "faster",
    targetGender: "Neutral",
    checksPhrases: false,
  };
  /** What people hear, are told and is written down about them, in order. */
  readonly events: string[] = [];
  readonly log: SessionLogTranslation[] = [];
  readonly analytics: [string, Record<string, unknown>][] = [];
  /** Replace them to fail, or to keep somebody waiting. */
  prepareHub: (hub: ScriptedHubConnection) => void = () => {};
  askForMicrophone = async () => true;
  findVerified = async (_text: string): Promise<string | undefined> => undefined;
  translate = async (text: string): Promise<string | undefined> => `<${text}>`;
  onStartCapture = async () => {};
  isMicrophoneOpen = false;
  user = "Bo";
  /** Until a machine's voice is heard. */
  firstSoundMs = 150;
  /** How loud the microphone hears the phone itself. */
  ownLevel = 0;
  #onAppState: (state: "active" | "background") => void = () => {};
  #appState: "active" | "background" = "active";
  #changeAutoplay: (isOn: boolean) => Promise<boolean | null> = async () => null;
  #tellSettings = () => {};
  #sequence = 0;
  #sessions = 0;
  #streams = 0;
  #isSuppressed = false;
  #silentSince = -Infinity;
  #endSounds = new Set<() => void>();
  readonly #listeners = new Set<CaptureListener>();
  readonly #overhearingListeners = new Set<OverhearingListener>();
  readonly #interruptionListeners = new Set<(whenBack: Promise<void>) => void>();
  readonly #lossListeners = new Set<() => void>();

  /** `room`: sounds and a hub of its own, in place of those that a test plays. */
  constructor(
    private readonly clock: Clock,
    room: Partial<ScriptedRoom> = {},
  ) {
    const note = (event: string) => void this.events.push(event);
    this.conversation = new Conversation({
      clock,
      hub: new HandsFreeHubConnectionController(async () => room.connect?.() ?? this.#connect()),
      audio: new HandsFreeAudioAdapter({
        clock,
        device: this,
        createSession: createAudioOwnership(),
        speak: ({ text, onPlaybackStart }) => this.#sound(`says "${text}"`, onPlaybackStart),
        cancelSpeech: async () => this.#silence(),
        getSpeed: () => 1,
        ...room.audio,
      }),
      keptSounds: {
        keep: async (sound) => `kept ${sound.length}`,
        remove: async () => {},
        clear: async () => {},
      },
      fetchSound: async (address) => (address.endsWith("404") ? undefined : new Uint8Array(9)),
      translating: {
        findVerified: (text) => this.findVerified(text),
        translate: (text) => this.translate(text),
      },
      appState: {
        current: () => this.#appState,
        subscribe: (listener) => {
          this.#onAppState = listener;
          return () => void (this.#onAppState = () => {});
        },
      },
      keepAwake: { activate: async () => true, deactivate: async () => true },
      getSettings: () => this.settings,
      watchSettings: (onChange) => {
        this.#tellSettings = onChange;
        return () => {};
      },
      answerAutoplayChange: (answer) => {
        this.#changeAutoplay = answer;
        return () => {};
      },
      introduce: async () => {},
      askForMicrophone: () => this.askForMicrophone(),
      openLog: () => {
        const { user } = this;
        return (translation) => {
          if (user === this.user) this.log.push(translation);
        };
      },
      logEvent: (event, details) => void this.analytics.push([event, details]),
      tellEnd: (reason) => note(`tells ${reason}`),
      tellLostLine: () => note("tells that the line is lost"),
      tellMissingVoice: () => note("tells that there is no voice"),
      tellSilentTranslation: () => note("tells that it wasn't spoken"),
    });
  }

  // ---- what a test does

  /** Speaks for a while; 0 is silence. */
  async hear(
    ms: number,
    pass: (ms: number) => Promise<unknown>,
    amplitude = 1000,
    mark = amplitude > 0 ? 1 : 0,
  ): Promise<void> {
    for (let passed = 0; passed < ms; passed += 40) {
      const pcm = new Uint8Array(40 * 32).fill(mark);
      // Between two syllables one hears the room.
      const level = passed % 200 === 160 ? amplitude / 10 : amplitude;
      if (this.isMicrophoneOpen) this.#tellSound(pcm, level);
      await pass(40);
    }
  }

  /** A headset is pulled, and the device's own microphone takes over after a while. */
  changeMicrophone(ms: number): void {
    this.isMicrophoneOpen = false;
    const whenBack = new Promise<void>((resolve) =>
      this.clock.after(ms, () => {
        this.isMicrophoneOpen = true;
        resolve();
      }),
    );
    for (const listener of this.#interruptionListeners) listener(whenBack);
  }

  loseMicrophone(): void {
    this.isMicrophoneOpen = false;
    for (const listener of this.#lossListeners) listener();
  }

  hideApp(): void {
    this.#appState = "background";
    this.#onAppState("background");
  }

  changeSettings(settings: Partial<ConversationSettings>): void {
    this.settings = { ...this.settings, ...settings };
    this.#tellSettings();
  }

  setAutoplay(isOn: boolean): Promise<boolean | null> {
    return this.#changeAutoplay(isOn);
  }

  // ---- what the hub says

  tell(state: string, reason?: string): void {
    this.hub.say("HandsFreeStateChanged", { state, reason });
  }

  recognize(text: string, details: HandsFreeRecognitionPayload = {}): void {
    const spoken = {
      languageCode: "en-US",
      speakerId: "Guest-1",
      translations: { sv: `<${text}>` },
    };
    this.hub.say("HandsFreeRecognizing", { ...this.#place(), ...spoken, text, ...details });
  }

  finalize(turnId: string, text: string, details: HandsFreeTurnFinalizedPayload = {}): void {
    this.hub.say("HandsFreeTurnFinalized", {
      ...this.#place(),
      turnId,
      sourceText: text,
      translatedText: `<${text}>`,
      speaker: "driver",
      languageCode: "en-US",
      speakerId: "Guest-1",
      ...details,
    });
  }

  requestPlayback(turnId: string, details: object = { audioSource: "client_tts_required" }): void {
    const request = { ...this.#place(), turnId, audioId: `audio of ${turnId}`, ...details };
    this.hub.say("HandsFreePlaybackRequested", request);
  }

  /** All commands of one name, with what came with them. */
  sent<Details = Record<string, unknown>>(method: string): Details[] {
    return this.hub.sent
      .filter(([name]) => name === method)
      .map(([, details]) => details as Details);
  }

  // ---- the device

  async startCapture(): Promise<void> {
    await this.onStartCapture();
    this.isMicrophoneOpen = true;
  }
  async stopCapture(): Promise<void> {
    this.isMicrophoneOpen = false;
  }
  cancelCapture = this.stopCapture;
  async setOutboundAudioSuppressed(isSuppressed: boolean): Promise<void> {
    const echo = this.#silentSince + ECHO_MS - this.clock.now();
    if (!isSuppressed && echo > 0) await new Promise<void>((go) => void this.clock.after(echo, go));
    this.#isSuppressed = isSuppressed;
  }
  playGeneratedAudio(source: string): Promise<void> {
    return this.#sound(`plays ${source}`);
  }
  async playResumeListeningCue(): Promise<void> {
    await this.#sound("start cue", undefined, CUE_MS);
  }
  async playStopListeningCue({ situation }: { situation: string }): Promise<void> {
    await this.#sound(`${situation} cue`, undefined, CUE_MS);
  }
  async beginStreamingPlayback(): Promise<void> {}
  async endStreamingPlayback(): Promise<void> {}
  async cancelPlayback(): Promise<void> {
    this.#silence();
  }
  async cleanup(): Promise<void> {
    this.isMicrophoneOpen = false;
    this.#silence();
  }
  onChunk(listener: CaptureListener): () => void {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }
  onOverheard(listener: OverhearingListener): () => void {
    this.#overhearingListeners.add(listener);
    return () => void this.#overhearingListeners.delete(listener);
  }
  onCaptureInterrupted(listener: (whenBack: Promise<void>) => void): () => void {
    this.#interruptionListeners.add(listener);
    return () => void this.#interruptionListeners.delete(listener);
  }
  onCaptureLost(listener: () => void): () => void {
    this.#lossListeners.add(listener);
    return () => void this.#lossListeners.delete(listener);
  }

  #tellSound(pcm: Uint8Array, amplitude: number): void {
    if (!this.#isSuppressed) {
      for (const listener of this.#listeners) listener(pcm, amplitude);
      return;
    }
    const isOwnSound = this.#isSounding();
    const level = Math.max(amplitude, isOwnSound ? this.ownLevel : 0);
    for (const listener of this.#overhearingListeners)
      listener(pcm.length / BYTES_PER_MS, level, isOwnSound);
  }

  #isSounding(): boolean {
    return this.#endSounds.size > 0 || this.clock.now() < this.#silentSince + LOUD_ECHO_MS;
  }

  #sound(what: string, onStarted?: () => void, ms = SPEECH_MS): Promise<void> {
    return new Promise((resolve, reject) => {
      const begin = () => {
        this.events.push(what);
        onStarted?.();
      };
      const cancels = [this.clock.after(onStarted ? this.firstSoundMs : 0, begin)];
      const end = () => {
        this.#endSounds.delete(cut);
        this.#silentSince = this.clock.now();
        for (const cancel of cancels) cancel();
      };
      const cut = () => {
        end();
        reject(cancellation());
      };
      this.#endSounds.add(cut);
      const finish = () => {
        end();
        resolve();
      };
      cancels.push(this.clock.after(onStarted ? Math.max(ms, this.firstSoundMs) : ms, finish));
    });
  }

  #silence(): void {
    for (const cut of this.#endSounds) cut();
  }

  #connect(): ScriptedHubConnection {
    const hub = new ScriptedHubConnection();
    this.hub = hub;
    this.connections += 1;
    hub.onSend = async (method) => {
      if (method === "StreamAudioChunk") this.#streams += 1;
      if (/^HandsFreePlayback(Completed|Failed)$/.test(method)) this.tell("listening");
      if (method !== "StartSession") return true;
      this.#sessions += 1;
      this.#streams = 0;
      this.tell("listening");
      return null;
    };
    this.prepareHub(hub);
    return hub;
  }

  #place() {
    this.#sequence += 1;
    return { sessionId: `s${this.#sessions}`, streamId: this.#streams, sequence: this.#sequence };
  }
}
