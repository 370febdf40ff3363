import { createAudioOwnership } from "#/platform/audioSession/audioSession";
import type { AudioCapture } from "#/platform/audioCapture/types";
import { ConversationDevice } from "#/platform/conversationAudio/ConversationDevice";
import { Listeners } from "#/platform/Listeners";
import { base64ToUint8Array } from "#/platform/pcm/base64";
import { clock } from "#/platform/scheduling/clock";
import { cancellation } from "#/platform/speechStream/cancellation";
import type { VoiceTurn } from "#/platform/voice/voice";
import { language } from "#/testing/language";
import type { Language } from "#/services/records";
import type { SessionLogTranslation } from "#/session_log/logTranslationToSession";
import type { HubConnection } from "#/services/hubs/hubConnection";
import { ScriptedHubConnection } from "#/testing/ScriptedHubConnection";
import { FRAME_MS, ScriptedRoom } from "#/testing/ScriptedRoom";
import { Conversation } from "./Conversation";
import type { ConversationSettings } from "./ConversationMeans";
import { HandsFreeAudioAdapter } from "./HandsFreeAudioAdapter";
import { HandsFreeHubConnectionController } from "./hub/HandsFreeHub";
import { describeSide } from "./turns/languageSides";
import type { HandsFreeRecognitionPayload, HandsFreeTurnFinalizedPayload } from "./hub/protocol";

const cues: Record<string, string> = { resume: "start cue", "stop-bad": "stop cue" };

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

interface Means {
  room?: ScriptedRoom;
  microphone?: AudioCapture;
  /** Connects to another scripted hub than this one. */
  connect?(): HubConnection;
}

/** A whole conversation in a scripted room. The test makes the speech and the hub's events. */
export class ScriptedConversation {
  readonly room: ScriptedRoom;
  readonly device: ConversationDevice;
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
  readonly log: SessionLogTranslation[] = [];
  readonly analytics: [string, Record<string, unknown>][] = [];
  /** A test replaces these to let them fail or hang. */
  prepareHub: (hub: ScriptedHubConnection) => void = () => {};
  askForMicrophone = async () => true;
  findVerified = async (_text: string): Promise<string | undefined> => undefined;
  translate = async (text: string): Promise<string | undefined> => `<${text}>`;
  user = "Bo";
  /** The delay of the app's own voice. */
  firstSoundMs = 100;
  readonly told: { what: string; from: number }[] = [];
  #eventsFrom = 0;
  #turn?: VoiceTurn;
  #onAppState: (state: "active" | "background") => void = () => {};
  #appState: "active" | "background" = "active";
  #changeAutoplay: (isOn: boolean) => Promise<boolean | null> = async () => null;
  readonly #settingsListeners = new Listeners();
  #sequence = 0;
  #sessions = 0;
  #streams = 0;

  constructor({ room = new ScriptedRoom(), microphone = room.microphone, connect }: Means = {}) {
    this.room = room;
    this.device = new ConversationDevice({ ...room, capture: microphone });
    const note = (what: string) => void this.told.push({ what, from: clock.now() });
    this.conversation = new Conversation({
      clock,
      hub: new HandsFreeHubConnectionController(async () => connect?.() ?? this.#connect()),
      audio: new HandsFreeAudioAdapter({
        clock,
        device: this.device,
        createSession: createAudioOwnership(),
        speak: ({ text, onPlaybackStart }) => this.#speak(text, onPlaybackStart),
        cancelSpeech: async () => this.#turn?.end(),
        getSpeed: () => 1,
      }),
      keptSounds: {
        keep: async (sound) => `kept ${sound.length}`,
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
      watchSettings: this.#settingsListeners.add,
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
      tellMissingVoice: () => note("tells that there is no voice"),
      tellSilentTranslation: () => note("tells that it wasn't spoken"),
    });
  }

  // ---- what a test does

  /** Sounds and notices in order, without the cue before each translation. */
  get events(): string[] {
    const heard = this.room.spoken
      .filter(({ what }) => what !== "stop-good")
      .map(({ what, from }) => ({ what: cues[what] ?? `says "${what}"`, from }));
    return [...heard, ...this.told]
      .sort((a, b) => a.from - b.from)
      .map(({ what }) => what)
      .slice(this.#eventsFrom);
  }

  takeEvents(): string[] {
    const { events } = this;
    this.#eventsFrom += events.length;
    return events;
  }

  /** Milliseconds of speech in a stream to the hub, by default the newest. */
  heardMs(stream = -1): number {
    const frames = (this.hub.uploads.at(stream) ?? []).filter((item) => item !== "end");
    const isSpeech = (item: unknown) => !!this.room.identify(base64ToUint8Array(String(item))).word;
    return frames.filter(isSpeech).length * FRAME_MS;
  }

  hideApp(): void {
    this.#appState = "background";
    this.#onAppState("background");
  }

  changeSettings(settings: Partial<ConversationSettings>): void {
    this.settings = { ...this.settings, ...settings };
    this.#settingsListeners.tell();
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

  /** Finishes a turn and asks for its translation. */
  askToSpeak(turnId: string, text: string, details?: HandsFreeTurnFinalizedPayload): void {
    this.finalize(turnId, text, details);
    this.requestPlayback(turnId);
  }

  /** All commands of one name, with what came with them. */
  sent<Details = Record<string, unknown>>(method: string): Details[] {
    return this.hub.sent
      .filter(([name]) => name === method)
      .map(([, details]) => details as Details);
  }

  async #speak(text: string, onStarted?: () => void): Promise<void> {
    const turn = this.room.voice.take();
    this.#turn = turn;
    await new Promise<void>((go) => {
      setTimeout(go, this.firstSoundMs);
      turn.signal.addEventListener("abort", () => go());
    });
    if (!turn.signal.aborted) {
      onStarted?.();
      await this.room.speak(text, turn);
    }
    const isCut = turn.signal.aborted;
    turn.end();
    if (isCut) throw cancellation();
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
