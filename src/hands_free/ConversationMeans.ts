import type { AppState } from "#/platform/appState/types";
import type { KeepAwake } from "#/platform/keepAwake/types";
import type { Clock } from "#/platform/scheduling/clock";
import type { Id, TargetGender } from "#/services/records";
import type { SessionLogTranslation } from "#/session_log/logTranslationToSession";
import type { LiveTranslateResponseSpeed } from "#/state/settingsState";
import type { HandsFreeStopReason } from "./conversationState";
import type { HandsFreeAudioAdapter } from "./listening/HandsFreeAudioAdapter";
import type { HandsFreeHubConnectionController } from "./hub/HandsFreeHub";
import type { SoundMeans } from "./speaking/HubSounds";
import type { LanguageSides } from "./turns/languageSides";
import type { Translating } from "./turns/verifiedClauses";

/** What the user and the organization have chosen, as it is at this moment. */
export interface ConversationSettings {
  /** Missing while a language is. */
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
  /** Asks the conversation before the setting changes; null when it doesn't mind. */
  answerAutoplayChange(answer: (isOn: boolean) => Promise<boolean | null>): () => void;
  /** Explains hands-free conversations to who has never had one. Completes once that is read. */
  introduce(): Promise<void>;
  askForMicrophone(): Promise<boolean>;
  /** The log of who is there now, for what they say. It may be written down after they have left. */
  openLog(): (translation: SessionLogTranslation) => void;
  logEvent(event: string, details: Record<string, unknown>): void;
  /** Says why a conversation has ended that nobody wanted to end. */
  tellEnd(reason: HandsFreeStopReason, error?: unknown): void;
  /** Something wasn't spoken. */
  tellSilentTranslation(): void;
  /** No machine speaks the other's language. */
  tellMissingVoice(): void;
}
