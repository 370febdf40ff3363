import type { AppState } from "#/platform/appState/types";
import type { KeepAwake } from "#/platform/keepAwake/types";
import type { Clock } from "#/platform/scheduling/clock";
import type { Id, TargetGender } from "#/services/records";
import type { SessionLogTranslation } from "#/session_log/logTranslationToSession";
import type { LiveTranslateResponseSpeed } from "#/state/settingsState";
import type { HandsFreeStopReason } from "./conversationState";
import type { HandsFreeAudioAdapter } from "./HandsFreeAudioAdapter";
import type { HandsFreeHubConnectionController } from "./hub/HandsFreeHub";
import type { SoundMeans } from "./speaking/HubSounds";
import type { LanguageSides } from "./turns/languageSides";
import type { Translating } from "./turns/verifiedClauses";

/** What the user and the organization have chosen, as it is at this moment. */
export interface ConversationSettings {
  /** Missing until both languages are chosen. */
  sides?: LanguageSides;
  organizationId?: Id;
  isAvailable: boolean;
  autoplay: boolean;
  responseSpeed: LiveTranslateResponseSpeed;
  targetGender: TargetGender;
  /** Clauses are compared with the verified phrases. */
  checksPhrases: boolean;
}

/** What a conversation needs of the device, the backend and the rest of the app. */
export interface ConversationMeans extends SoundMeans {
  clock: Clock;
  hub: HandsFreeHubConnectionController;
  audio: HandsFreeAudioAdapter;
  translating: Translating;
  appState: Pick<AppState, "current" | "subscribe">;
  keepAwake: KeepAwake;
  getSettings(): ConversationSettings;
  watchSettings(onChange: () => void): () => void;
  /** `answer` is called before the autoplay setting changes. It gives null if no hub has to agree. */
  answerAutoplayChange(answer: (isOn: boolean) => Promise<boolean | null>): () => void;
  /** Explains hands-free conversations before the first one. Completes when the user closes the explanation. */
  introduce(): Promise<void>;
  askForMicrophone(): Promise<boolean>;
  /** The session log of the present user. A text may be logged after they have signed out. */
  openLog(): (translation: SessionLogTranslation) => void;
  logEvent(event: string, details: Record<string, unknown>): void;
  /** Tells the user why a conversation has ended by itself. */
  tellEnd(reason: HandsFreeStopReason, error?: unknown): void;
  /** Tells that a translation wasn't spoken. */
  tellSilentTranslation(): void;
  /** Tells that there is no machine voice for the language. */
  tellMissingVoice(): void;
}
